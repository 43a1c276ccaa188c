import type { ReactNode } from 'react'
import { type StyleProp, View, type ViewStyle } from 'react-native'
import { setInert } from '#/platform/elements'

type Props = { isCovered: boolean; style: StyleProp<ViewStyle>; children: ReactNode }

/** A view that may be covered by another one. While it is, it gets no touches and no keys, and screen readers skip it. */
export const Covered = ({ isCovered, style, children }: Props) => (
  <View ref={view => setInert(view, isCovered)} aria-hidden={isCovered} style={style}>
    {children}
  </View>
)
