import type { TextInputProps } from 'react-native'
import { StyleSheet, TextInput as WebTextInput } from 'react-native-web'

/** Pixels. For smaller letters an iPhone enlarges the whole page as soon as the driver types, and leaves it so. */
const SMALLEST = 16

function TextField({ style, ...props }: TextInputProps) {
  const fontSize = Math.max(StyleSheet.flatten(style)?.fontSize ?? 0, SMALLEST)
  return <WebTextInput {...props} style={[style, { fontSize }]} />
}

/** A field whose letters are never too small to type in. */
export const TextInput = Object.assign(TextField, { State: WebTextInput.State })
