/*
 * Draws a panel at the bottom edge of the screen. `useDialog` supplies the current question and
 * the ways to close it, `Popup` the window around it, and `Question` the usual content. A view
 * from the caller replaces `Question` as a whole, so the title, message, buttons and close icon
 * are then not drawn.
 */
import { StyleSheet, Text, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Fonts } from '#/config/look/Fonts'
import { SizeScale } from '#/config/look/SizeScale'
import { Button } from '#/ui/buttons/Button'
import { Clickable } from '#/ui/buttons/Clickable'
import { Icon } from '#/ui/Icon'
import { textStyle } from '#/ui/textStyle'
import { appWide } from './appWide'
import { Popup } from './Popup'
import { type DialogOptions, type DialogProps, useDialog } from './useDialog'

/**
 * `hide` comes from `useDialog`, not from the options that a caller passes.
 */
type QuestionProps = DialogOptions & { hide: () => void }

/**
 * The close icon belongs to the heading row, so it needs a title as well as `cancelable`. It calls
 * `hide` directly and not `touchOutside`.
 */
function Question({ title, message, positiveButton, negativeButton, cancelable, hide }: QuestionProps) {
  return (
    <View style={styles.question}>
      {!!title && (
        <View style={styles.heading}>
          <Text role="heading" style={styles.title}>
            {title}
          </Text>
          {cancelable && (
            <Clickable aria-label="Close" style={styles.close} onPress={hide}>
              <Icon name="closecircle" size={20} color={Colors.Defaultblack} />
            </Clickable>
          )}
        </View>
      )}
      {!!message && <Text style={styles.message}>{message}</Text>}
      <View style={styles.buttons}>
        {negativeButton && (
          <Button title={negativeButton.title} style={styles.button} onPress={negativeButton.onPress} />
        )}
        <Button
          bordered
          title={positiveButton?.title}
          disabled={positiveButton?.disabled}
          style={styles.button}
          onPress={positiveButton?.onPress}
        />
      </View>
    </View>
  )
}

/** A dialog that slides up from the bottom edge. It shows a question with two buttons, or any view of the caller. */
export const BottomAlertDialog = appWide(function BottomAlertDialog(props: DialogProps) {
  // What is left in `question` goes to `Question` unchanged. Its title, or the message if the
  // title is empty, also names the popup, even when `extraView` hides both.
  const { visible, hide, touchOutside, extraView, ...question } = useDialog(props)
  return (
    <Popup
      edge="bottom"
      visible={visible}
      label={question.title || question.message}
      onTouchOutside={touchOutside}
      onDismiss={props.onDismiss}
    >
      <View style={styles.panel}>{extraView || <Question {...question} hide={hide} />}</View>
    </Popup>
  )
})

/**
 * The padding of `close` enlarges the area for touches, and equal negative margins take that space
 * back. With a padding of p, the icon adds 20 + 2p - 2p = 20 to the height of the row.
 */
const styles = StyleSheet.create({
  panel: {
    flexShrink: 1,
    alignItems: 'center',
    borderTopStartRadius: 3,
    borderTopEndRadius: 3,
    backgroundColor: Colors.Defaultwhite,
    overflow: 'hidden',
  },
  question: { alignSelf: 'stretch', padding: SizeScale.size24, gap: SizeScale.size16 },
  heading: { flexDirection: 'row', alignItems: 'center' },
  title: { ...textStyle('semibold', 24, Colors.Defaultblack), flex: 1 },
  close: { padding: SizeScale.size12, marginVertical: -SizeScale.size12, marginEnd: -SizeScale.size12 },
  message: {
    color: Colors.Defaultblack,
    fontFamily: Fonts.name.semibold,
    fontSize: Fonts.size._20px,
    textAlign: 'center',
  },
  buttons: { flexDirection: 'row', gap: SizeScale.size16, marginTop: SizeScale.size8 },
  button: { flex: 1 },
})
