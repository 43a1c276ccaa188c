import { device } from '#/platform/device'

/** The platform's keyboard for a field, which also decides what the field takes. */
export type InputType = 'email-address' | 'default' | 'phone-pad' | 'numeric'

type Field = {
  inputType?: InputType
  password?: boolean
  blockSpecialChars?: boolean
  /** With "characters" it is a number or a code, and no word. */
  autoCapitalize?: string
  maxLength?: number
}

/** Whether the field takes an amount. A hidden number is a code, in which a comma means nothing. */
export const isFigure = ({ inputType, password }: Field): boolean => inputType === 'numeric' && !password

/** The punctuation of ASCII but the backtick and the tilde. */
const SPECIAL = /[!-/:-@[-_{-}]/g

/** The keyboards of Arabic, Persian, Pashto and Kurdish type digits of their own, which no server reads. */
export const withPlainDigits = (text: string): string =>
  text.replace(/[\u0660-\u0669\u06f0-\u06f9]/g, digit => String(digit.charCodeAt(0) % 16))

/**
 * A number pad may offer only the phone's own decimal sign. Were that refused, "2,50" would be typed as 250. On a phone whose
 * decimal sign is the point, a comma stays as it is typed, and `readFigure` tells what it means.
 */
function withPlainSigns(text: string): string {
  const hasDecimalComma = (1.5).toLocaleString(device.language).includes(',')
  const plain = withPlainDigits(text).replaceAll('\u066b', '.').replaceAll('\u060c', ',')
  return hasDecimalComma ? plain.replaceAll(',', '.') : plain
}

const withoutCommas = (text: string) => text.replaceAll(',', '')

/**
 * The plain number that a driver means who types "3,55" or "1,234.50": one or two digits behind the last comma are a fraction,
 * three are thousands. No thousands begin with a zero, so "0,500" is a half.
 */
export function readFigure(text: string): string {
  const [, whole = '', last = ''] = /^([\d,]*),(\d+)\.?$/.exec(text) ?? []
  const isFraction = last !== '' && (last.length < 3 || !Number(withoutCommas(whole)))
  return isFraction ? `${withoutCommas(whole)}.${last}` : withoutCommas(text)
}

/** The length limit leaves out the commas, or "1,234" would not fit where "1234" does. */
function filterNumber(typed: string, { maxLength = Number.POSITIVE_INFINITY, ...field }: Field) {
  const text = withPlainSigns(typed)
  const isNumber = (isFigure(field) ? /^[\d,]*\.?\d*$/ : /^\d*\.?\d*$/).test(text)
  return isNumber && withoutCommas(text).length <= maxLength ? text : undefined
}

function filterByKeyboard(text: string, field: Field): string | undefined {
  switch (field.inputType) {
    case 'email-address':
      return /\s/.test(text) ? undefined : withPlainDigits(text)
    case 'default':
      return field.password ? text : text.replaceAll('@', '')
    case 'phone-pad':
      return withPlainDigits(text).replace(/[^\d.]/g, '')
    case 'numeric':
      return filterNumber(text, field)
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
