import { device } from '#/platform/device'

/** The platform's keyboard for a field, which also decides what the field takes. */
export type InputType = 'email-address' | 'default' | 'phone-pad' | 'numeric'

type Field = {
  inputType?: InputType
  password?: boolean
  blockSpecialChars?: boolean
  /** With "characters" it is a number or a code, and no word. */
  autoCapitalize?: string
}

/** The punctuation of ASCII but the backtick and the tilde. */
const SPECIAL = /[!-/:-@[-_{-}]/g

/** The keyboards of Arabic, Persian, Pashto and Kurdish type digits of their own, which no server reads. */
export const withPlainDigits = (text: string): string =>
  text.replace(/[\u0660-\u0669\u06f0-\u06f9]/g, digit => String(digit.charCodeAt(0) % 16))

/** A number pad may offer only the phone's own decimal sign. Were that refused, "2,50" would be typed as 250. */
function asPlainNumber(text: string): string {
  const hasDecimalComma = (1.5).toLocaleString(device.language).includes(',')
  return withPlainDigits(text).replace(hasDecimalComma ? /[,\u066b]/g : /\u066b/g, '.')
}

function filterByKeyboard(text: string, { inputType, password }: Field): string | undefined {
  switch (inputType) {
    case 'email-address':
      return /\s/.test(text) ? undefined : withPlainDigits(text)
    case 'default':
      return password ? text : text.replaceAll('@', '')
    case 'phone-pad':
      return withPlainDigits(text).replace(/[^\d.]/g, '')
    case 'numeric':
      return /^\d*\.?\d*$/.exec(asPlainNumber(text))?.[0]
    default:
      return text
  }
}

/** What a field keeps of its whole new text, typed or pasted; nothing when it refuses the change. */
export function filterInput(text: string, field: Field): string | undefined {
  const isCode = field.autoCapitalize === 'characters'
  const kept = filterByKeyboard(isCode ? withPlainDigits(text) : text, field)
  return field.blockSpecialChars ? kept?.replace(SPECIAL, '') : kept
}

/** Cuts a number at the first character that cannot stand in it. Beside a country's dial code a point cannot. */
export function cutNumber(text: string, inputType?: InputType, hasCountry = false): string {
  if (inputType !== 'numeric' && inputType !== 'phone-pad') return text
  return withPlainDigits(text).replace(hasCountry ? /\D.*/s : /[^\d.].*/s, '')
}
