import { RunSettings } from '#/base/BuildSettings'
import { sealForKey, sha512Hex } from './ciphers'
import { askService } from './http'

export type NativePayment = Record<string, unknown> & {
  amount: number
  transaction_id: string
  selectedPaymentGatewayId: number
}

/** Shows a page until it opens the return address, or the driver closes it. */
export type ShowPage = (url: string, returnUrl: string) => Promise<unknown>

type NativeResult = NativePayment & { paymentStatus: number; encryptedCardData?: string }

const [SUCCESS, PENDING, FAILED] = [1, 2, 3]

/**
 * Pays with a gateway that has screens of its own for phones. A browser cannot run those, so a service of the company
 * shows them as a page. If the record has an `sdk_key`, the card is only encrypted with it, and the server charges the
 * card later.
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
  // The driver may have paid. So if the answer is lost or cannot be read, the payment is pending and not failed.
  const outcome = await askService(`${service}/${encodeURIComponent(id)}`)
    .then(reply => Number(reply.json<NativeResult>().paymentStatus))
    .catch(() => PENDING)
  return { ...record, paymentStatus: outcome || PENDING }
}

/**
 * The fields that are signed, in the bank's order: first the password, then the fields of the request, sorted by the
 * names that the bank gives them.
 */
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
