import type { FocusEvent, TextInputProps } from 'react-native'
import { StyleSheet, TextInput as WebTextInput } from 'react-native-web'
import { I18nManager } from './I18nManager'

/** Pixels. For smaller letters an iPhone enlarges the whole page as soon as the driver types, and leaves it so. */
const SMALLEST = 16

/**
 * Selects a field's text after the tap that has given it the focus, which sets a caret of its own. The tap's click comes
 * before anything that he types. What has got the focus otherwise is selected a moment later, unless he types by then:
 * his next letter must not replace the first.
 */
function selectText(field: HTMLInputElement): void {
  const { value } = field
  const select = () => {
    if (document.activeElement === field && field.value === value) field.select()
  }
  field.addEventListener('click', select, { once: true })
  setTimeout(() => {
    field.removeEventListener('click', select)
    select()
  })
}

/** What stands between these two takes its direction from its first letter, and its place from the field. */
const [ISOLATE, END_OF_ISOLATE] = ['\u2068', '\u2069']

/**
 * A page takes a field's direction from its text, and reads an empty one from left to right: the star behind an Arabic hint
 * would stand before it until the driver types.
 */
const turnEmpty = ({ value, placeholder }: TextInputProps) =>
  I18nManager.isRTL &&
  value === '' && {
    dir: 'rtl',
    placeholder: placeholder && ISOLATE + placeholder + END_OF_ISOLATE,
  }

function TextField({ style, selectTextOnFocus, onFocus, ...props }: TextInputProps) {
  const fontSize = Math.max(StyleSheet.flatten(style)?.fontSize ?? 0, SMALLEST)
  function takeFocus(event: FocusEvent): void {
    onFocus?.(event)
    if (selectTextOnFocus) selectText(event.target as unknown as HTMLInputElement)
  }
  return <WebTextInput {...props} {...turnEmpty(props)} onFocus={takeFocus} style={[style, { fontSize }]} />
}

/** A field whose letters are never too small to type in. */
export const TextInput = Object.assign(TextField, { State: WebTextInput.State })
