// Others know this by its name: keep it, but build nothing on it.

import { type StyleProp, Text, type TextStyle } from 'react-native'
import { CommonStyle } from './CommonStyle'

type Props = { text?: string; style?: StyleProp<TextStyle>; onPress?: () => void }

/** A title. */
export const MyText = ({ text, style, onPress }: Props) => (
  <Text style={[CommonStyle.commonTextTitleStyle, style]} onPress={onPress}>
    {text}
  </Text>
)
