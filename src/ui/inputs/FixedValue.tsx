import { Pressable, type StyleProp, StyleSheet, Text, type TextStyle } from 'react-native'
import { Fonts } from '#/config/look/Fonts'
import { SizeScale } from '#/config/look/SizeScale'
import { alignStart } from '#/ui/textStyle'

type Props = { label?: string; value?: string; style?: StyleProp<TextStyle>; onPress?: () => void }

/** The value of a field into which the driver cannot type. He can press it to choose another value, or only read it. */
export function FixedValue({ label, value, style, onPress }: Props) {
  const text = <Text style={[styles.text, style]}>{value || label}</Text>
  if (!onPress) return text
  return (
    <Pressable
      role="button"
      aria-label={value ? `${label}, ${value}` : label}
      style={styles.button}
      onPress={onPress}
    >
      {text}
    </Pressable>
  )
}

const styles = StyleSheet.create({
  button: { flex: 1 },
  text: {
    flexGrow: 1,
    flexShrink: 1,
    minHeight: SizeScale.size40,
    fontFamily: Fonts.name.light,
    paddingVertical: SizeScale.size8,
    lineHeight: SizeScale.size24,
    ...alignStart,
  },
})
