import type { ReactNode } from 'react'
import { type StyleProp, View, type ViewStyle } from 'react-native'
import { setInert } from '#/platform/elements'

type Props = { isCovered: boolean; style: StyleProp<ViewStyle>; children: ReactNode }

/** While something lies over it, neither a touch nor a key nor a screen reader finds what is in it. */
export const Covered = ({ isCovered, style, children }: Props) => (
  <View ref={view => setInert(view, isCovered)} aria-hidden={isCovered} style={style}>
    {children}
  </View>
)
