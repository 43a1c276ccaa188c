import { isValidElement } from 'react'
import type { TextProps } from 'react-native'
import { Text as WebText } from 'react-native-web'
import { I18nManager } from './I18nManager'

const RIGHT_TO_LEFT_MARK = '\u200f'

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
 * A record where a server should have written words. React ends the whole application over it, and does so again after each
 * start, though the driver needs but one of all the others.
 */
const isRecord = (part: unknown) =>
  typeof part === 'object' && part !== null && !Array.isArray(part) && !isValidElement(part)

function withoutRecords(children: TextProps['children']): TextProps['children'] {
  if (!Array.isArray(children)) return isRecord(children) ? undefined : children
  return children.some(isRecord) ? children.filter(part => !isRecord(part)) : children
}

/**
 * A page takes a text's direction from its first letter, which keeps phone numbers, amounts and untranslated texts in
 * their order. A right-to-left sentence with a Latin word in front would be read backwards for it, so it gets a mark.
 */
export function Text(props: TextProps) {
  const children = withoutRecords(props.children)
  if (!I18nManager.isRTL || !isMisread(children)) return <WebText {...props}>{children}</WebText>
  return (
    <WebText {...props}>
      {RIGHT_TO_LEFT_MARK}
      {children}
    </WebText>
  )
}
