import type { FocusEvent, TextInputProps } from 'react-native'
import { StyleSheet, TextInput as WebTextInput } from 'react-native-web'
import { I18nManager } from './I18nManager'

/**
 * Pixels. If the letters are smaller, an iPhone enlarges the whole page as soon as the driver types, and leaves it so.
 */
const SMALLEST = 16

/**
 * Selects the text of a field that has just got the focus. A tap also sets the cursor, so the text is selected only at
 * the click that follows; that comes before anything is typed. If the field got the focus in another way, its text is
 * selected a moment later, but not if the driver has already typed something: his next letter must not replace the first.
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

const ENTER = 13

/**
 * Android's keyboards underline the word that is being typed, and meanwhile the browser says of their Enter key that it
 * only ends this word. react-native-web would then take no notice of the key, and the text would not be sent.
 */
function takeEnter(event: KeyboardEvent): void {
  // The Enter key of a keyboard that really has to end a word first comes with another code.
  if (event.keyCode === ENTER) Object.defineProperty(event, 'isComposing', { value: false })
}
window.addEventListener('keydown', takeEnter, true)

/**
 * Invisible marks. The text between them takes its direction from its first letter, but stays at the side where the field
 * begins.
 */
const [ISOLATE, END_OF_ISOLATE] = ['\u2068', '\u2069']

/**
 * Has an empty field run from right to left. The browser takes a field's direction from its text, and an empty one runs
 * from left to right. Then the star after an Arabic hint would be on the wrong side.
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

/** A text field whose letters are never so small that the phone enlarges the page. */
export const TextInput = Object.assign(TextField, { State: WebTextInput.State })
