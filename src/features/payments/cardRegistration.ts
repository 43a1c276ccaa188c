// The phone sends a card straight to its gateway. The platform only gets the token that the gateway makes of it, and
// the phone stores nothing: what was typed is gone when the screen closes.

import { RunSettings } from '#/base/BuildSettings'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { store } from '#/core/store/store'
import { companyId } from '#/net/clients/fields'
import { readyCardSdk, StripeCardApi } from '#/net/clients/StripeCardApi'
import { hmacSha256Base64, sealInEnvelope, sha1Base64 } from '#/platform/ciphers'
import { askService } from '#/platform/http'
import { serverTime } from '#/platform/phoneClock'
import { elementAt, readXml, XmlToObject, xml } from '#/platform/xml'
import { Strings } from '#/strings/Strings'
import { type OpenForm, visitPage } from './PaymentEntry'
import {
  askMerchantSettings,
  askPayments,
  askSettings,
  gatewayAddress,
  generate_uuid,
  payer,
  type Reply,
  wait,
} from './paymentService'

export type TypedCard = {
  cardHolder: string
  nickname: string
  /** With blanks between the groups of digits. */
  cardNumber: string
  /** "MM/YYYY" */
  expiry: string
  cvc: string
}

/**
 * How the form closes after a registration: whether the list of cards is loaded again, and which message the driver
 * reads. If a registration gives nothing or rejects, the form stays open; a rejection also says why.
 */
type Ending = { reloads: boolean; message?: string } | undefined

type CardForm = OpenForm & {
  /**
   * Called when the gateway has the card and the form is no longer needed. Throws if the form has closed before that:
   * then no card may be saved.
   */
  handOver(): void
}

export type Registration = (card: TypedCard, form: CardForm) => Promise<Ending>

export function partsOf({ cardNumber, expiry }: TypedCard) {
  const [month = '', year4 = ''] = expiry.split('/')
  return { digits: cardNumber.replaceAll(' ', ''), month, year4, year2: year4.slice(-2) }
}

const SAVED = { reloads: true }
export const added = () => ({ reloads: true, message: Strings.CardAddedSuccessfully })
const refused = () => ({ reloads: false, message: Strings.add_card_error })

/** Sends the card to its gateway. Rejects for any answer but a success. */
async function askGateway({ handOver }: CardForm, ...request: Parameters<typeof askService>) {
  const reply = await askService(...request)
  if (!reply.isOk) throw new Error(`The gateway answered with status ${reply.status}`)
  handOver()
  return reply
}

function demand<Token>(token: Token | undefined): Token {
  if (!token) throw new Error('The gateway gives no token')
  return token
}

/**
 * Hides the server's message from the driver. Only rejections that are texts are shown to him, so this one is an error.
 */
const withoutItsMessage = (cause: unknown) => Promise.reject(new Error('The card is not saved', { cause }))

async function keepInVault(token: unknown): Promise<Ending> {
  if (!token) return refused()
  await askPayments('post v3/paygate/paygate_vault', { token, user_id: payer().id })
  return added()
}

export const addStripeCard: Registration = async (_, { expectForm, handOver }) => {
  const config = await StripeCardApi.getConfig().catch(withoutItsMessage)
  const secret = demand(config?.stripe_key && config.client_secret)
  const { email, first_name, dial_code = '', phone_number = '' } = payer()
  const billing = { email, name: first_name, phone: dial_code + phone_number }
  const sdk = await readyCardSdk()
  // The card's fields belong to the form, so the form must still be open.
  expectForm()
  const { error, setupIntent } = await sdk.confirmSetupIntent(secret, billing, handOver)
  if (error) return Promise.reject(error.message)
  return setupIntent?.status?.toLowerCase() === 'succeeded' ? SAVED : undefined
}

export const addPayGateVaultCard: Registration = async (card, form) => {
  const { digits, month, year4 } = partsOf(card)
  const { paygate_id, password } = await askSettings('get v3/paygate/paygate_vault_config', [
    'paygate_id',
    'password',
  ])
  const request = xml`<SOAP-ENV:Envelope xmlns:SOAP-ENV="http://schemas.xmlsoap.org/soap/envelope/">
    <SOAP-ENV:Header/>
    <SOAP-ENV:Body>
      <SingleVaultRequest xmlns="${RunSettings.PAYGATE_NAMESPACE}">
        <CardVaultRequest>
          <Account><PayGateId>${paygate_id}</PayGateId><Password>${password}</Password></Account>
          <CardNumber>${digits}</CardNumber>
          <CardExpiryDate>${month}${year4}</CardExpiryDate>
        </CardVaultRequest>
      </SingleVaultRequest>
    </SOAP-ENV:Body>
  </SOAP-ENV:Envelope>`
  const headers = { 'Content-Type': 'text/xml', SOAPAction: 'SinglePayoutRequest' }
  const { text } = await askGateway(
    form,
    gatewayAddress('PAYGATE_API_URL', 'payhost/process.trans'),
    request,
    headers,
  )
  const { SingleVaultResponse } = await XmlToObject(text)
  return keepInVault(elementAt(SingleVaultResponse, 'CardVaultResponse', 'Status', 'VaultId'))
}

export const addGreenPayCard: Registration = async (card, form) => {
  const { cardHolder, cardNumber, cvc, nickname } = card
  const { month, year2: year } = partsOf(card)
  const { GREENPAY_PUBLIC_KEY } = await askMerchantSettings('GREENPAY_PUBLIC_KEY')
  const record = { card: { cardHolder, expirationDate: { month, year }, cardNumber, cvc, nickname } }
  const reply = await askGateway(
    form,
    gatewayAddress('GREENPAY_TOKEN_URL'),
    await sealInEnvelope(GREENPAY_PUBLIC_KEY, record),
  )
  return keepInVault(reply.json<Reply>().token)
}

/** To try a card, Paystack charges this amount and gives it back. In hundredths, by currency. */
const TRIAL_AMOUNTS: Record<string, number | undefined> = { NGN: 5000, GHS: 10, ZAR: 100 }

export const addPaystackRecurringCard: Registration = async (card, { expectForm, handOver }) => {
  const { id: user_id, email, currency } = payer()
  const { company } = store.getState().session
  const { month, year2 } = partsOf(card)
  const { key } = await askSettings('get v3/paystack/get_config', ['key'], { user_id })
  const charge = {
    email,
    amount: TRIAL_AMOUNTS[currency.toUpperCase()] ?? 20,
    card: { number: card.cardNumber, expiry_month: month, expiry_year: year2, cvv: card.cvc },
    metadata: {
      user_id,
      refund: true,
      apikey: company?.company_uuid || EditionConfig.uuid,
      company_id: companyId(),
    },
  }
  // The form must still be open, because this charge may already save the card.
  expectForm()
  const reply = await askService(gatewayAddress('PAYSTACK_API_URL', 'charge'), charge, {
    Authorization: `Bearer ${key}`,
  })
  const { status, data } = reply.json<{ status: boolean; data: Reply }>()
  if (!reply.isOk) return Promise.reject(data?.message)
  const url = data?.status === 'open_url' && data.url
  if (status !== true || !(url || data?.status === 'success')) return Promise.reject(Strings.add_card_error)
  expectForm()
  if (url && (await visitPage('PaystackRecurringWebViewCardVerification', { url })) === 'broken off')
    return undefined
  handOver()
  // The gateway itself tells the platform of the card, which takes a moment.
  await wait(2000)
  if (!url) return added()
  // The page closes in the same way whether the card was accepted or not, so the server is asked.
  const saved = await askPayments('get v3/paystack/get_token', { user_id }).catch(() => undefined)
  return saved?.token_added === 'Y' ? added() : { ...refused(), reloads: true }
}

export const addFacCard: Registration = async (card, form) => {
  const { month, year2 } = partsOf(card)
  const account = await askMerchantSettings('FAC_MERCHANT_PASSWORD', 'FAC_MERCHANT_NUMBER', 'FAC_ACQUIRER_ID')
  const signature = await sha1Base64(
    account.FAC_MERCHANT_PASSWORD + account.FAC_MERCHANT_NUMBER + account.FAC_ACQUIRER_ID,
  )
  const request = xml`<?xml version="1.0" encoding="utf-8"?>
    <TokenizeRequest xmlns:i="http://www.w3.org/2001/XMLSchema-instance" xmlns="${RunSettings.FAC_NAMESPACE}">
      <CardNumber>${card.cardNumber}</CardNumber>
      <ExpiryDate>${month}${year2}</ExpiryDate>
      <MerchantNumber>${account.FAC_MERCHANT_NUMBER}</MerchantNumber>
      <Signature>${signature}</Signature>
    </TokenizeRequest>`
  const address = gatewayAddress('FAC_API_URL', 'PGServiceXML/Tokenize')
  const { text } = await askGateway(form, address, request, { 'Content-Type': 'application/xml' })
  const token = elementAt(await readXml(text).catch(() => undefined), 'TokenizeResponse', 'Token')
  // The platform has no call that would store this token.
  return token ? { reloads: false, message: Strings.card_not_kept } : refused()
}

export const addPaymentsOsCard: Registration = async (card, form) => {
  const { digits, month, year2 } = partsOf(card)
  const config = await askSettings('get v3/paymentsos/config', [
    'app-id',
    'public-key',
    'api-version',
    'x-payments-os-env',
  ]).catch(withoutItsMessage)
  const reply = await askGateway(
    form,
    gatewayAddress('PAYMENTSOS_API_URL', 'tokens'),
    {
      token_type: 'credit_card',
      credit_card_cvv: card.cvc,
      card_number: digits,
      expiration_date: `${month}/${year2}`,
      holder_name: card.cardHolder,
    },
    {
      app_id: config['app-id'],
      public_key: config['public-key'],
      'api-version': config['api-version'],
      'x-payments-os-env': config['x-payments-os-env'],
    },
  )
  await askPayments('post v3/paymentsos/addcard', { token: demand(reply.json<Reply>().token) })
  return SAVED
}

export const addFlutterwaveCard: Registration = async (card, form) => {
  const { digits, month, year2 } = partsOf(card)
  const config = await askSettings('get v3/flutter_wave/config', ['encryption_key']).catch(withoutItsMessage)
  const { encrypt } = await import('#/platform/encrypt')
  const client = encrypt(config.encryption_key, {
    amount: '1',
    currency: config.currency,
    card_number: digits,
    cvv: card.cvc,
    expiry_month: month,
    expiry_year: year2,
    email: payer().email,
    tx_ref: String(serverTime()),
    redirect_url: config.return_url,
  })
  const address = gatewayAddress('FLUTTERWAVE_API_URL', 'v3/charges?type=card')
  const reply = await askGateway(form, address, { client }, { Authorization: `Bearer ${config.key}` })
  const { status, data } = reply.json<{ status: string; data: Reply }>()
  const _path = demand(reply.status === 200 && status === 'success' ? data?.id : undefined)
  await askPayments('get v3/flutter_wave/verify', { _path }).catch(withoutItsMessage)
  return SAVED
}

export const addFiservCard: Registration = async (card, form) => {
  const { digits, month, year2: year } = partsOf(card)
  const { api_key, secret_key } = await askSettings('get v3/fiserv/get_config', [
    'api_key',
    'secret_key',
  ]).catch(withoutItsMessage)
  // The signature is made of exactly this text.
  const body = JSON.stringify({
    requestType: 'PaymentCardPaymentTokenizationRequest',
    paymentCard: { number: digits, expiryDate: { month, year }, securityCode: card.cvc },
    createToken: { reusable: true, declineDuplicates: false },
    accountVerification: false,
  })
  const [requestId, timestamp] = [generate_uuid(), String(serverTime())]
  const reply = await askGateway(
    form,
    gatewayAddress('FISERV_API_URL', RunSettings.FISERV_TOKEN_PATH),
    body,
    {
      'Api-Key': api_key,
      'Client-Request-Id': requestId,
      Timestamp: timestamp,
      'Message-Signature': await hmacSha256Base64(secret_key, api_key + requestId + timestamp + body),
      'Content-Type': 'application/json',
    },
  )
  const token = demand(reply.json<{ paymentToken: Reply }>().paymentToken?.value)
  await askPayments('post v3/fiserv/addcard', { token }).catch(withoutItsMessage)
  return SAVED
}
