import type { ReactNode } from 'react'
import { View } from 'react-native'
import { CommonStyle } from '#/ui/CommonStyle'
import { backHeader } from '#/ui/screen/backHeader'
import { MainContainer } from '#/ui/screen/MainContainer'
import { ScrollContainer } from '#/ui/screen/ScrollContainer'

/** The frame for the forms that come before a street pickup. */
export const StreetForm = ({ title, children }: { title: string; children: ReactNode }) => (
  <MainContainer header={backHeader(title)}>
    <ScrollContainer>
      <View style={CommonStyle.formStyle}>{children}</View>
    </ScrollContainer>
  </MainContainer>
)
