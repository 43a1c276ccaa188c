import type { ReactNode } from 'react'
import { StyleSheet, View } from 'react-native'
import { SizeScale } from '#/config/look/SizeScale'
import { backHeader } from '#/ui/screen/backHeader'
import { MainContainer } from '#/ui/screen/MainContainer'
import { ScrollContainer } from '#/ui/screen/ScrollContainer'

/** A screen of fields, one under the other. */
export const FormScreen = ({ title, children }: { title: string; children: ReactNode }) => (
  <MainContainer header={backHeader(title)}>
    <ScrollContainer>
      <View style={styles.form}>{children}</View>
    </ScrollContainer>
  </MainContainer>
)

const styles = StyleSheet.create({ form: { padding: SizeScale.size24, gap: SizeScale.size20 } })
