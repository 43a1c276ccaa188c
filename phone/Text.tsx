import type { TextProps } from 'react-native'
import { Text as WebText } from 'react-native-web'
import { I18nManager } from './I18nManager'

const RIGHT_TO_LEFT_MARK = '\u200f'

/** A sentence in Arabic or Hebrew script that opens with a Latin word, such as "OTP" or a brand. */
const OPENS_IN_LATIN = /^\P{L}*\p{sc=Latin}.*[\p{sc=Arabic}\p{sc=Hebrew}]/su

const isMisread = (children: TextProps['children']) =>
  OPENS_IN_LATIN.test(
    [children]
      .flat()
      .filter(part => typeof part === 'string')
      .join(''),
  )

/**
 * A page takes a text's direction from its first letter, which keeps phone numbers, amounts and untranslated texts in
 * their order. A right-to-left sentence with a Latin word in front would be read backwards for it, so it gets a mark.
 */
export function Text(props: TextProps) {
  if (!I18nManager.isRTL || !isMisread(props.children)) return <WebText {...props} />
  return (
    <WebText {...props}>
      {RIGHT_TO_LEFT_MARK}
      {props.children}
    </WebText>
  )
}
