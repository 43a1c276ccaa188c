import {
  Keyboard,
  Pressable,
  type StyleProp,
  StyleSheet,
  Text,
  type TextStyle,
  type ViewStyle,
} from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Fonts } from '#/config/look/Fonts'
import { SizeScale } from '#/config/look/SizeScale'
import { touchable } from '#/config/look/sizes'
import { Spinner } from '#/ui/Spinner'
import { type GuardedPress, usePressGuard } from './usePressGuard'

type Props = GuardedPress & {
  /** Shown in capitals. */
  title?: string
  disableAllCaps?: boolean
  disabled?: boolean
  /** Shows a spinner beside the title, and ignores presses. */
  loading?: boolean
  /** Shows a spinner in place of the title, and ignores presses. */
  showProgress?: boolean
  /** Draws only an outline, and does not fill the button. */
  bordered?: boolean
  buttonColor?: string
  buttonTextStyle?: StyleProp<TextStyle>
  /** A background colour in here has no effect: use `buttonColor`. */
  style?: StyleProp<ViewStyle>
}

const accent = Colors.SecondaryColor700

export function Button({
  title,
  disableAllCaps = false,
  disabled = false,
  loading = false,
  showProgress = false,
  bordered = false,
  buttonColor = accent,
  buttonTextStyle,
  style,
  ...guardedPress
}: Props) {
  const text = disableAllCaps ? title : title?.toUpperCase()
  const { isGuarded, press } = usePressGuard(guardedPress, text)
  const isBusy = loading || showProgress
  const spinnerColor = bordered ? accent : Colors.Defaultwhite
  const outline = bordered && {
    borderWidth: SizeScale.size1,
    borderColor: StyleSheet.flatten(buttonTextStyle)?.color ?? accent,
  }

  return (
    <Pressable
      role="button"
      aria-label={text}
      aria-busy={isBusy}
      disabled={disabled || isBusy || isGuarded}
      android_ripple={{ color: Colors.SecondaryColor500With10 }}
      style={({ pressed }) => [
        styles.button,
        outline,
        disabled && styles.disabled,
        style,
        { backgroundColor: bordered ? 'transparent' : buttonColor },
        pressed && styles.pressed,
      ]}
      onPress={() => {
        Keyboard.dismiss()
        press()
      }}
    >
      {({ pressed }) =>
        showProgress ? (
          <Spinner color={spinnerColor} />
        ) : (
          <>
            {!!text && (
              // In another colour while pressed: the button is pale then, and a white title could not be read.
              <Text style={[styles.title, (bordered || pressed) && styles.accentTitle, buttonTextStyle]}>
                {text}
              </Text>
            )}
            {loading && <Spinner color={spinnerColor} style={styles.spinner} />}
          </>
        )
      }
    </Pressable>
  )
}

const styles = StyleSheet.create({
  button: {
    height: touchable(48),
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: SizeScale.size8,
  },
  disabled: { opacity: 0.5 },
  pressed: { backgroundColor: Colors.SecondaryColor500With10 },
  title: {
    color: Colors.Defaultwhite,
    fontFamily: Fonts.name.medium,
    fontSize: Fonts.size._16px,
    textAlign: 'center',
    flexShrink: 1,
  },
  accentTitle: { color: accent },
  spinner: { marginStart: 12 },
})
