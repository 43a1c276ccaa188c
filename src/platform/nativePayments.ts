import { RunSettings } from '#/base/BuildSettings'
import { sealForKey, sha512Hex } from './ciphers'
import { askService } from './http'

export type NativePayment = Record<string, unknown> & {
  amount: number
  transaction_id: string
  selectedPaymentGatewayId: number
}

/** Shows a page until it reaches the return address, or the driver leaves it. */
export type ShowPage = (url: string, returnUrl: string) => Promise<unknown>

type NativeResult = NativePayment & { paymentStatus: number; encryptedCardData?: string }

const [SUCCESS, PENDING, FAILED] = [1, 2, 3]

/**
 * A browser cannot run the screens that gateways bring along for phones: a service of the company shows them as a page.
 * A card that comes with a key is only enciphered, for the server to charge.
 */
export async function payNatively(payment: NativePayment, showPage: ShowPage): Promise<NativeResult> {
  const { sdk_key, card_number, exp, cvv, ...record } = payment
  if (typeof sdk_key === 'string') {
    const encryptedCardData = await sealForKey(sdk_key, { card_number, exp, cvv })
    return { ...record, encryptedCardData, paymentStatus: SUCCESS }
  }
  const service = RunSettings.NATIVE_PAYMENT_URL
  if (!service) return { ...record, paymentStatus: FAILED }
  const { id, url, return_url } = (await askService(service, record)).json<Record<string, string>>()
  if (!id || !url || !return_url) return { ...record, paymentStatus: FAILED }
  await showPage(url, return_url)
  // He may have paid, so an answer that is lost or cannot be read is no failure.
  const outcome = await askService(`${service}/${encodeURIComponent(id)}`)
    .then(reply => Number(reply.json<NativeResult>().paymentStatus))
    .catch(() => PENDING)
  return { ...record, paymentStatus: outcome || PENDING }
}

/** In the order in which they are signed: the password, then the request's fields by the alphabet of their names. */
const SIGNED = [
  'merchant_transaction_password',
  'amount',
  'merchant_acc_no',
  'transactionId',
  'response_type',
  'return_url',
  'transaction_type',
  'description',
] as const

export type SignatureRecord = Record<(typeof SIGNED)[number], string>

export const signForBank = (record: SignatureRecord): Promise<string> =>
  sha512Hex(SIGNED.map(name => record[name]).join(''))
