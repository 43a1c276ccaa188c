import { device } from '#/platform/device'

/** The phone's keyboard for a field. It also decides what characters the field accepts. */
export type InputType = 'email-address' | 'default' | 'phone-pad' | 'numeric'

type Field = {
  inputType?: InputType
  password?: boolean
  hasCountry?: boolean
  blockSpecialChars?: boolean
  /** "characters" means that the field is for a number or a code, and not for words. */
  autoCapitalize?: string
  maxLength?: number
}

/**
 * Whether the field is for an amount. A number that is hidden while typing is a code, in which a comma has no meaning.
 */
export const isFigure = ({ inputType, password }: Field): boolean => inputType === 'numeric' && !password

/** All ASCII punctuation except the backtick and the tilde. */
const SPECIAL = /[!-/:-@[-_{-}]/g

/**
 * Replaces Arabic and Persian digits, which the keyboards of some languages type, by those that the server understands.
 */
export const withPlainDigits = (text: string): string =>
  text.replace(/[\u0660-\u0669\u06f0-\u06f9]/g, digit => String(digit.charCodeAt(0) % 16))

/**
 * Replaces a decimal comma by a point, if the phone writes decimals with a comma. Its number pad may have no point, and
 * if the field ignored the comma, "2,50" would become 250. On other phones a comma stays as it is typed, and `readFigure`
 * finds out what it means.
 */
function withPlainSigns(text: string): string {
  const hasDecimalComma = (1.5).toLocaleString(device.language).includes(',')
  const plain = withPlainDigits(text).replaceAll('\u066b', '.').replaceAll('\u060c', ',')
  return hasDecimalComma ? plain.replaceAll(',', '.') : plain
}

const withoutCommas = (text: string) => text.replaceAll(',', '')

/**
 * Finds the number that a driver means with "3,55" or "1,234.50". If one or two digits follow the last comma, it is a
 * decimal comma; if three follow, it marks thousands. But thousands never begin with a zero, so "0,500" is a half.
 */
export function readFigure(text: string): string {
  const [, whole = '', last = ''] = /^([\d,]*),(\d+)\.?$/.exec(text) ?? []
  const isFraction = last !== '' && (last.length < 3 || !Number(withoutCommas(whole)))
  return isFraction ? `${withoutCommas(whole)}.${last}` : withoutCommas(text)
}

/**
 * Checks a number and its length. Commas do not count towards the length, or "1,234" would be too long where "1234" is
 * not.
 */
function filterNumber(typed: string, { maxLength = Number.POSITIVE_INFINITY, ...field }: Field) {
  const text = withPlainSigns(typed)
  const isNumber = (isFigure(field) ? /^[\d,]*\.?\d*$/ : /^\d*\.?\d*$/).test(text)
  return isNumber && withoutCommas(text).length <= maxLength ? text : undefined
}

/** How a phone number begins if its dial code belongs to it, as in "+91 98765 43210" or "0091 98765 43210". */
const WHOLE = /^[^\d+]*(?:\+|00)/

/** Keeps the "+" of a whole number, if the field can show its country. The "(0)" of "+44 (0)20" is not dialled then. */
function filterPhone(typed: string, { hasCountry }: Field): string {
  const text = withPlainDigits(typed)
  return hasCountry && WHOLE.test(text)
    ? `+${text.replace(WHOLE, '').replace('(0)', '').replace(/\D/g, '')}`
    : text.replace(/[^\d.]/g, '')
}

function filterByKeyboard(text: string, field: Field): string | undefined {
  switch (field.inputType) {
    case 'email-address':
      return /\s/.test(text) ? undefined : withPlainDigits(text)
    case 'default':
      return field.password ? text : text.replaceAll('@', '')
    case 'phone-pad':
      return filterPhone(text, field)
    case 'numeric':
      return filterNumber(text, field)
    default:
      return text
  }
}

/** The part of a typed or pasted text that the field accepts. `undefined` if it rejects the change. */
export function filterInput(text: string, field: Field): string | undefined {
  const isCode = field.autoCapitalize === 'characters'
  const kept = filterByKeyboard(isCode ? withPlainDigits(text) : text, field)
  return field.blockSpecialChars ? kept?.replace(SPECIAL, '') : kept
}

/**
 * Cuts a number at the first character that is not allowed in it. In a phone number, with a country before it, a point is
 * not allowed either.
 */
export function cutNumber(text: string, inputType?: InputType, hasCountry = false): string {
  if (inputType !== 'numeric' && inputType !== 'phone-pad') return text
  return withPlainDigits(text).replace(hasCountry ? /\D.*/s : /[^\d.].*/s, '')
}
