// Nothing here uses this. Others may know it by this name, so keep it, but do not build on it.

import type { ReactNode } from 'react'
import { type StyleProp, View, type ViewStyle } from 'react-native'
import { CommonStyle } from './CommonStyle'

type Props = { children?: ReactNode; style?: StyleProp<ViewStyle> }

/** A view that fills the available space. */
export const FlexView = ({ children, style }: Props) => (
  <View style={[CommonStyle.containerStyle, style]}>{children}</View>
)
