// Nothing here uses this. Others may know it by this name, so keep it, but do not build on it.

import { type StyleProp, Text, type TextStyle } from 'react-native'
import { CommonStyle } from './CommonStyle'

type Props = { text?: string; style?: StyleProp<TextStyle>; onPress?: () => void }

/** A title. */
export const MyText = ({ text, style, onPress }: Props) => (
  <Text style={[CommonStyle.commonTextTitleStyle, style]} onPress={onPress}>
    {text}
  </Text>
)
