// Others know this by its name: keep it, but build nothing on it.

import type { ReactNode } from 'react'
import { type StyleProp, View, type ViewStyle } from 'react-native'
import { CommonStyle } from './CommonStyle'

type Props = { children?: ReactNode; style?: StyleProp<ViewStyle> }

/** A view that fills the space it has. */
export const FlexView = ({ children, style }: Props) => (
  <View style={[CommonStyle.containerStyle, style]}>{children}</View>
)
