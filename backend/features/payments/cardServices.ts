// Stands for the gateways' own services, to which phones send cards.
import { constants, createDecipheriv, createHmac, privateDecrypt } from 'node:crypto'
import { companyIn } from '../../core/company.ts'
import { driverWithId } from '../../core/drivers.ts'
import { type ApiRequest, file, plain, type Reply } from '../../core/http.ts'
import { otherOrigin } from '../../core/origins.ts'
import type { Route } from '../../core/Route.ts'
import type { World } from '../../core/World.ts'
import { bankIn, type Card, cardsOf, tokenize, withoutBlanks } from './cards.ts'
import { checkoutAddress, showCheckout } from './checkout.ts'
import { cardKeys, digest, merchant, newId, notify, withTopUp } from './merchant.ts'
import { holds } from './pageGateways.ts'

/**
 * The text stands twice, at the top and under `data`, so a client that reads either place finds
 * it.
 */
const declined = (message = 'The card was declined'): Reply => ({
  status: 400,
  body: { message, data: { message } },
})
/**
 * One object answers many requests, so nothing may change it. It also answers where the entered
 * card or the payment intent is not known.
 */
const unknownMerchant: Reply = { status: 401, body: { message: 'Unknown merchant' } }

/**
 * Finds the first element with exactly this tag, without prefix or attributes, and gives its text
 * as it stands. A missing element, or one that holds other elements, gives an empty string, which
 * the checks of the callers then refuse.
 */
const element = (xml: unknown, name: string) =>
  new RegExp(`<${name}>([^<]*)</${name}>`).exec(String(xml))?.[1] ?? ''

/**
 * The counter is null for a cipher that takes none, as the Triple DES call below. A wrong key
 * makes `final` or the JSON parser throw, so nothing half-read comes back.
 */
function decipher(algorithm: string, key: Buffer, counter: Buffer | null, bytes: Buffer) {
  const cipher = createDecipheriv(algorithm, key, counter)
  return JSON.parse(Buffer.concat([cipher.update(bytes), cipher.final()]).toString())
}

/** Node no longer removes the padding of PKCS #1 v1.5 itself. */
function openRsa(base64: unknown) {
  // Without padding handling, `privateDecrypt` returns the whole block, as long as the modulus,
  // and the next steps must find the message in it.
  const key = { key: cardKeys().privateKey, padding: constants.RSA_NO_PADDING }
  const padded = privateDecrypt(key, Buffer.from(String(base64), 'base64'))
  // A padded block is 0, 2, filling bytes that are not zero, 0, message. The search starts at
  // index 2 to pass over the leading zero: in 0, 2, 9, 7, 0, "{" it finds index 4, and the message
  // starts at 5.
  return JSON.parse(padded.subarray(padded.indexOf(0, 2) + 1).toString())
}

/** The cards that the card gateway's client has sent but not confirmed yet. */
const enteredCards = new Map<string, { number: string; expiry: string; cvc: string }>()

/** What the card gateway's client can confirm, by client secret. */
export const setupIntents = new Map<string, (card: Card) => void>()
export const paymentIntents = new Map<string, { status: string; open(returnUrl: string): string }>()

// biome-ignore lint/suspicious/noExplicitAny: each service picks what it needs from a body of its own shape
type Service = (body: any, request: ApiRequest, world: World) => Reply | Promise<Reply>

/**
 * Each key is a path below `/gateways/`, from which the routes at the end are made, so renaming a
 * key moves the address that phones call.
 */
const services: Record<string, Service> = {
  'stripe/payment_methods'({ key, card }) {
    if (key !== 'pk_local') return unknownMerchant
    const id = newId('pm')
    // The card is kept as it came. Its number and date are checked only when a setup intent is
    // confirmed with this id.
    enteredCards.set(id, card)
    return plain({ id })
  },

  'stripe/setup_intents'({ key, client_secret, payment_method }) {
    const card = enteredCards.get(payment_method)
    // The card goes before any check, so a payment method serves for one attempt, even one that
    // fails. The client has to send the card again for the next.
    enteredCards.delete(payment_method)
    if (key !== 'pk_local' || !card) return unknownMerchant
    const attach = setupIntents.get(client_secret)
    // An unknown client secret leaves `attach` undefined, so no token is made and the vault stays
    // as it was. The client gets the same answer as for a declined card.
    const taken = attach && tokenize(card.number, card.expiry, card.cvc)
    if (!taken) return plain({ error: { message: 'Your card was declined.' } })
    // The intent is removed only once a card has been accepted. After a decline it stays, and the
    // client can confirm it with another card.
    setupIntents.delete(client_secret)
    attach(taken)
    return plain({ setupIntent: { status: 'succeeded' } })
  },

  'stripe/payment_intents'({ key, client_secret, return_url }) {
    const intent = paymentIntents.get(client_secret)
    if (key !== 'pk_local' || !intent) return unknownMerchant
    // The status is read at each call, so the client may ask again. The bank's page is opened only
    // if a return address came with the request.
    return plain({
      paymentIntent: { status: intent.status },
      bankPage: return_url && intent.open(return_url),
    })
  },

  'paygate/payhost/process.trans'(xml, { headers }) {
    const isMerchant =
      element(xml, 'PayGateId') === merchant.id && element(xml, 'Password') === merchant.secret
    if (!isMerchant || headers.soapaction !== 'SinglePayoutRequest') return unknownMerchant
    const date = element(xml, 'CardExpiryDate')
    // The date comes as MM20YY, while `tokenize` wants MMYY: "122030" becomes "12" + "30". A date
    // of another form makes `card` false and leads to the error status.
    const card =
      /^\d\d20\d\d$/.test(date) && tokenize(element(xml, 'CardNumber'), date.slice(0, 2) + date.slice(4))
    const status = card
      ? `<ns2:VaultId>${card.token}</ns2:VaultId>`
      : '<ns2:StatusName>Error</ns2:StatusName>'
    return file(
      'text/xml',
      `<?xml version="1.0"?><S:Envelope xmlns:S="http://schemas.xmlsoap.org/soap/envelope/"><S:Body><ns2:SingleVaultResponse xmlns:ns2="urn:payhost"><ns2:CardVaultResponse><ns2:Status>${status}</ns2:Status></ns2:CardVaultResponse></ns2:SingleVaultResponse></S:Body></S:Envelope>`,
    )
  },

  'fac/PGServiceXML/Tokenize'(xml) {
    // The text is joined without separators, so secret, merchant number and the fixed digits must
    // come in this order. The merchant number enters as it was sent.
    const signature = digest('sha1', `${merchant.secret}${element(xml, 'MerchantNumber')}464748`, 'base64')
    if (element(xml, 'Signature') !== signature) return unknownMerchant
    const card = tokenize(withoutBlanks(element(xml, 'CardNumber')), element(xml, 'ExpiryDate'))
    return file('text/xml', `<TokenizeResponse><Token>${card?.token ?? ''}</Token></TokenizeResponse>`)
  },

  'fac/sale'({ Source, OrderIdentifier, TotalAmount, ExtendedData }, request, world) {
    const account = {
      'powertranz-powertranzid': merchant.id,
      'powertranz-powertranzpassword': merchant.secret,
    }
    if (!holds(request.headers, account)) return unknownMerchant
    // This date has the year first, so its halves change places: "3012" becomes "1230".
    const date = String(Source.CardExpiration)
    // The token is not used further. The call serves to decline a bad card before any page is
    // opened.
    if (!tokenize(Source.CardPan, date.slice(2) + date.slice(0, 2))) return plain({ Approved: false })
    // The second part of the order id names the driver: "a_42_b" gives "42". The request carries
    // no driver of its own.
    const driver = driverWithId(world, String(OrderIdentifier).split('_')[1])
    return withTopUp(driver, OrderIdentifier, TotalAmount, entry => {
      const page = checkoutAddress(world, request, {
        gateway: '3-D Secure',
        subject: `Pay ${TotalAmount}`,
        method: 'POST',
        // Runs when the driver answers the 3-D Secure page. The top-up is settled or marked as
        // delayed first, and then he is sent to the address that came with the sale.
        end(outcome) {
          notify(driver, entry, outcome)
          return ExtendedData.MerchantResponseUrl
        },
      })
      // The checkout was opened for POST and rejects a plain link, so the client gets a form that
      // submits itself.
      return plain({
        RedirectData: `<form method="post" action="${page}"></form><script>document.forms[0].submit()</script>`,
      })
    })
  },

  'greenpay/tokenize'({ ld, lk }) {
    const { k, s } = openRsa(lk)
    const counter = Buffer.alloc(16)
    // The counter block is zero but for its last byte. `s` must lie between 0 and 255, or
    // `writeUInt8` throws.
    counter.writeUInt8(s, 15)
    const { card } = decipher('aes-128-ctr', Buffer.from(k), counter, Buffer.from(ld, 'hex'))
    const { month, year } = card.expirationDate
    // Month and year are joined as text, so both need two digits: "03" + "30" gives "0330". For a
    // declined card the token is undefined.
    return plain({ token: tokenize(withoutBlanks(card.cardNumber), month + year, card.cvc)?.token })
  },

  'paymentsos/tokens'({ card_number, expiration_date, credit_card_cvv, holder_name }, { headers }) {
    if (!holds(headers, { app_id: merchant.id, public_key: merchant.key, 'api-version': '1.3.0' }))
      return unknownMerchant
    // A missing holder name declines the card before a token is made. "12/30" becomes "1230"; a
    // year of four digits would not pass.
    const card = holder_name && tokenize(card_number, expiration_date.replace('/', ''), credit_card_cvv)
    return card ? plain({ token: card.token }) : declined()
  },

  'flutterwave/v3/charges'({ client }, { headers }) {
    if (headers.authorization !== `Bearer ${merchant.key}`) return unknownMerchant
    // The secret serves as the key, and its 24 characters are the 24 bytes that this cipher
    // demands.
    const charge = decipher('des-ede3', Buffer.from(merchant.secret), null, Buffer.from(client, 'base64'))
    const card = tokenize(charge.card_number, charge.expiry_month + charge.expiry_year, charge.cvv)
    return plain(card ? { status: 'success', data: { id: card.token } } : { status: 'error' })
  },

  'fiserv/sandbox/ipp/payments-gateway/v2/payment-tokens'({ paymentCard }, { headers, bytes }) {
    // The signature covers `bytes` and not the parsed body, since JSON that is written anew could
    // differ in blanks or order and no longer match.
    const message = `${headers['api-key']}${headers['client-request-id']}${headers.timestamp}${bytes}`
    const signature = createHmac('sha256', merchant.secret).update(message).digest('base64')
    if (!holds(headers, { 'api-key': merchant.key, 'message-signature': signature })) return unknownMerchant
    const { number, expiryDate, securityCode } = paymentCard
    const card = tokenize(number, expiryDate.month + expiryDate.year, securityCode)
    return plain(card ? { paymentToken: { value: card.token } } : { requestStatus: 'DECLINED' })
  },

  'paystack/charge'({ card: sent, metadata }, request, world) {
    const isMerchant = request.headers.authorization === `Bearer ${merchant.key}`
    if (!isMerchant || metadata.apikey !== companyIn(world).uuid) return unknownMerchant
    const card = tokenize(withoutBlanks(sent.number), sent.expiry_month + sent.expiry_year, sent.cvv)
    if (!card) return plain({ status: true, data: { status: 'failed' } })
    // Replaces the first Paystack card, or adds one if the list is empty. It works because
    // `cardsOf` hands out the stored array itself and not a copy.
    const keep = () => cardsOf(driverWithId(world, metadata.user_id), 'paystack').splice(0, 1, card)
    // If the bank does not ask the payer, the card is stored at once. Otherwise it waits in the
    // closure of `keep` until the checkout ends.
    if (!bankIn(world).asksPayer) {
      keep()
      return plain({ status: true, data: { status: 'success' } })
    }
    const url = checkoutAddress(world, request, {
      gateway: 'Paystack',
      subject: 'Confirm your card',
      end(outcome) {
        // Any outcome but "paid" leaves the driver's earlier card in place. The closing page comes
        // in either case.
        if (outcome === 'paid') keep()
        return `${otherOrigin(world, request)}/gateways/paystack/close`
      },
    })
    return plain({ status: true, data: { status: 'open_url', url } })
  },

  'senangpay/tokenization/:merchant': ({ order_id }, request) => showCheckout(order_id, request),
}

export const cardServiceRoutes: Route[] = Object.entries(services).map(([path, serve]) => ({
  method: 'POST',
  path: `/gateways/${path}`,
  for: 'anyone',
  // Puts the body first, since most services need nothing else, and passes the request on for
  // headers and parameters.
  answer: (world, request) => serve(request.body, request, world),
}))
