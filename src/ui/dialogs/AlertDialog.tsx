import {
  ScrollView,
  type StyleProp,
  StyleSheet,
  Text,
  TouchableOpacity,
  View,
  type ViewStyle,
} from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Fonts } from '#/config/look/Fonts'
import { SizeScale } from '#/config/look/SizeScale'
import { hp, wp } from '#/config/look/sizes'
import { usePressGuard } from '#/ui/buttons/usePressGuard'
import { useLatest } from '#/ui/useLatest'
import { appWide } from './appWide'
import { Popup } from './Popup'
import { type DialogProps, useDialog } from './useDialog'

type Props = DialogProps & {
  /** Added to the style of the dialog's box. */
  style?: StyleProp<ViewStyle>
}

function FooterButton({ title, color, ...press }: FooterButtonProps) {
  return (
    <TouchableOpacity role="button" style={styles.button} {...press}>
      <Text style={[styles.buttonTitle, { color }]}>{title}</Text>
    </TouchableOpacity>
  )
}

type FooterButtonProps = {
  title: string | undefined
  color: string | undefined
  disabled?: boolean
  onPress?: () => void
}

/** A question or message in the middle of the screen. */
export const AlertDialog = appWide(function AlertDialog({ style, ...props }: Props) {
  const dialog = useDialog(props)
  const { title, message, positiveButton, negativeButton } = dialog
  // The guard is here and not in the button, so that it also works for a dialog that the positive handler opens next.
  // That one asks something else, so it ignores presses only for a moment, in case of a double tap.
  const { isGuarded, press } = usePressGuard({ onPress: positiveButton?.onPress }, `${title} ${message}`)
  const refuse = useLatest(negativeButton?.onPress)

  return (
    <Popup
      visible={dialog.visible}
      label={title || message}
      onTouchOutside={dialog.touchOutside}
      onDismiss={props.onDismiss}
    >
      <View style={[styles.box, style]}>
        <View style={styles.content}>
          {!!title && (
            <Text role="heading" style={styles.title}>
              {title}
            </Text>
          )}
          {!!message && (
            <ScrollView style={styles.messageArea}>
              <Text style={styles.message}>{message}</Text>
            </ScrollView>
          )}
          {dialog.extraView}
        </View>
        <View style={styles.footer}>
          {negativeButton ? (
            <FooterButton title={negativeButton.title} color={Colors.BlackColor700} onPress={refuse} />
          ) : (
            <View style={styles.button} />
          )}
          {positiveButton ? (
            <FooterButton
              title={positiveButton.title}
              color={Colors.PrimaryColor500}
              disabled={isGuarded}
              onPress={press}
            />
          ) : (
            <View style={styles.button} />
          )}
        </View>
      </View>
    </Popup>
  )
})

const styles = StyleSheet.create({
  box: {
    flexShrink: 1,
    width: wp(90),
    borderRadius: SizeScale.size12,
    backgroundColor: Colors.Defaultwhite,
    overflow: 'hidden',
  },
  content: { flexShrink: 1, padding: SizeScale.size24, paddingBottom: SizeScale.size12 },
  title: {
    marginBottom: 8,
    color: Colors.BlackColor900,
    fontFamily: Fonts.name.bold,
    fontSize: Fonts.size._22px,
  },
  messageArea: { flexGrow: 0, maxHeight: hp(60) },
  message: {
    color: Colors.BlackColor900,
    fontFamily: Fonts.name.regular,
    fontSize: Fonts.size._19px,
    lineHeight: 23,
    // Without it the scroll area cuts the lowest dots of Arabic letters.
    paddingBottom: SizeScale.size4,
  },
  footer: { flexDirection: 'row', borderTopWidth: 1, borderTopColor: Colors.BlackColor200 },
  button: {
    flex: 1,
    minHeight: SizeScale.size52,
    alignItems: 'center',
    justifyContent: 'center',
    padding: SizeScale.size8,
    backgroundColor: Colors.Defaultwhite,
  },
  buttonTitle: { fontFamily: Fonts.name.medium, fontSize: Fonts.size._17px, textAlign: 'center' },
})
