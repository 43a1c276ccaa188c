import { isValidElement } from 'react'
import type { TextProps } from 'react-native'
import { Text as WebText } from 'react-native-web'
import { I18nManager } from './I18nManager'

const RIGHT_TO_LEFT_MARK = '\u200f'

const LEFT_TO_RIGHT_MARK = '\u200e'

/** Matches the place before a number with a sign, such as "#12", that follows an Arabic or Hebrew word. */
const SIGNED_NUMBER = /([\p{sc=Arabic}\p{sc=Hebrew}][^\p{L}\p{N}]*?)(?=[#+-]\d)/gu

/**
 * Adds an invisible mark before each number with a sign that follows an Arabic or Hebrew word. Otherwise the browser
 * would show the sign on the number's other side: "12#".
 */
export const keepSigns = (text: string): string => text.replace(SIGNED_NUMBER, `$1${LEFT_TO_RIGHT_MARK}`)

const lettersOf = (text: string, script: RegExp) => text.match(script)?.length ?? 0

/**
 * Whether the browser would show a text in the wrong direction: an Arabic or Hebrew sentence that begins with a Latin
 * word, such as "OTP" or a brand. If it has more Latin letters than others, it is an English sentence with a translated
 * word, and runs from left to right.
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
 * Whether React can draw a part of a text. It cannot draw an object, which the server may have sent in place of a text.
 * React would then crash the whole application, and again after each start.
 */
const isDrawable = (part: unknown): boolean =>
  Array.isArray(part) ? part.every(isDrawable) : typeof part !== 'object' || !part || isValidElement(part)

function withoutRecords(children: TextProps['children']): TextProps['children'] {
  if (isDrawable(children)) return children
  return Array.isArray(children) ? children.filter(isDrawable) : undefined
}

/**
 * The browser takes the direction of a text from its first letter. That is right for phone numbers, amounts and texts
 * without a translation. But an Arabic or Hebrew sentence that begins with a Latin word would run the wrong way, so it
 * gets an invisible mark at the beginning.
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
