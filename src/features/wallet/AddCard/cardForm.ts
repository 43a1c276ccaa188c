import * as codes from '#/config/codes/paymentCodes'
import type { TypedCard } from '#/features/payments/cardRegistration'
import { serverTime } from '#/platform/phoneClock'
import type { StringKey } from '#/strings/Strings'
import { withPlainDigits } from '#/ui/inputs/inputFilters'

const WITH_HOLDER = [
  codes.PAYMENT_GATEWAY_GREENPAY,
  codes.PAYMENT_GATEWAY_PAYMENTS_OS,
  codes.PAYMENT_GATEWAY_FAC_3DS,
]

/** Which fields the form of a gateway has. */
export const fieldsOf = (gatewayId: number, cvvDisable = false): Record<keyof TypedCard, boolean> => ({
  cardHolder: WITH_HOLDER.includes(gatewayId),
  cardNumber: true,
  expiry: true,
  cvc: !cvvDisable,
  nickname: gatewayId === codes.PAYMENT_GATEWAY_GREENPAY,
})

const digitsOf = (text: string) => withPlainDigits(text).replace(/\D/g, '')

function maskExpiry(typed: string, before: string): string {
  // Phones fill in a saved card's date with two digits for the year.
  const whole = before === '' ? withPlainDigits(typed).replace(/^(\d\d)\s*\/\s*(\d\d)$/, '$1/20$2') : typed
  const digits = digitsOf(whole).slice(0, 6)
  const [month, year] = [digits.slice(0, 2), digits.slice(2)]
  const text = year ? `${month}/${year}` : month
  if (text.length < before.length) return text
  const isMonth = month.length < 2 || (Number(month) >= 1 && Number(month) <= 12)
  const isYear = year.length < 4 || Number(year) >= new Date(serverTime()).getFullYear()
  return isMonth && isYear ? text : before
}

/** What the field shows of the text that was typed. */
export const masks: Partial<Record<keyof TypedCard, (typed: string, before: string) => string>> = {
  cardNumber: typed =>
    digitsOf(typed)
      .slice(0, 19)
      .replace(/\d{4}(?=\d)/g, '$& '),
  expiry: maskExpiry,
  cvc: typed => digitsOf(typed).slice(0, 3),
}

const SHORTEST: [field: keyof TypedCard, length: number, complaint: StringKey][] = [
  ['cardHolder', 5, 'err_valid_card_holder'],
  ['cardNumber', 1, 'err_valid_card_number'],
  ['expiry', 7, 'err_valid_expiry_date'],
  ['cvc', 3, 'err_valid_cvv'],
  ['nickname', 5, 'err_valid_nick_name'],
]

/** The key of the message about the first field that is not filled in properly. */
export const validateCard = (card: TypedCard, fields: ReturnType<typeof fieldsOf>): StringKey | undefined =>
  SHORTEST.find(([field, length]) => fields[field] && card[field].length < length)?.[2]
