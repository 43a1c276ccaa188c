import { isValidElement } from 'react'
import type { TextProps } from 'react-native'
import { Text as WebText } from 'react-native-web'
import { I18nManager } from './I18nManager'

const RIGHT_TO_LEFT_MARK = '\u200f'

const LEFT_TO_RIGHT_MARK = '\u200e'

/** A number with its sign, such as "#12", that follows a word of a right-to-left script. */
const SIGNED_NUMBER = /([\p{sc=Arabic}\p{sc=Hebrew}][^\p{L}\p{N}]*?)(?=[#+-]\d)/gu

/** Behind such a word a page puts the sign on the number's other side: "12#". */
export const keepSigns = (text: string): string => text.replace(SIGNED_NUMBER, `$1${LEFT_TO_RIGHT_MARK}`)

const lettersOf = (text: string, script: RegExp) => text.match(script)?.length ?? 0

/**
 * A sentence in Arabic or Hebrew script that opens with a Latin word, such as "OTP" or a brand. An English one with a
 * translated word in it has more Latin letters, and runs from left to right.
 */
function isMisread(children: TextProps['children']): boolean {
  const text = [children]
    .flat()
    .filter(part => typeof part === 'string')
    .join('')
  if (!/^\P{L}*\p{sc=Latin}/u.test(text)) return false
  return lettersOf(text, /[\p{sc=Arabic}\p{sc=Hebrew}]/gu) > lettersOf(text, /\p{sc=Latin}/gu)
}

/**
 * No record where a server should have written words, nor a list with one in it. React ends the whole application over it,
 * and does so again after each start, though the driver needs but one of all the others.
 */
const isDrawable = (part: unknown): boolean =>
  Array.isArray(part) ? part.every(isDrawable) : typeof part !== 'object' || !part || isValidElement(part)

function withoutRecords(children: TextProps['children']): TextProps['children'] {
  if (isDrawable(children)) return children
  return Array.isArray(children) ? children.filter(isDrawable) : undefined
}

/**
 * A page takes a text's direction from its first letter, which keeps phone numbers, amounts and untranslated texts in
 * their order. A right-to-left sentence with a Latin word in front would be read backwards for it, so it gets a mark.
 */
export function Text(props: TextProps) {
  const drawn = withoutRecords(props.children)
  if (!I18nManager.isRTL) return <WebText {...props}>{drawn}</WebText>
  const children = typeof drawn === 'string' ? keepSigns(drawn) : drawn
  return (
    <WebText {...props}>
      {isMisread(children) && RIGHT_TO_LEFT_MARK}
      {children}
    </WebText>
  )
}
