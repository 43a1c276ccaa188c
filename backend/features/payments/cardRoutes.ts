// The platform's side of saved cards and of the payments that show no page.
import { privateDecrypt } from 'node:crypto'
import type { Driver } from '../../core/drivers.ts'
import { type ApiRequest, type Reply, refusal, success } from '../../core/http.ts'
import { ownOrigin } from '../../core/origins.ts'
import type { Route } from '../../core/Route.ts'
import type { World } from '../../core/World.ts'
import { paymentIntents, setupIntents } from './cardServices.ts'
import { bankIn, type Card, cardsOf, tokenize, vault, withoutBlanks } from './cards.ts'
import { checkoutAddress, openCheckout } from './checkout.ts'
import {
  cardKeys,
  digest,
  merchant,
  newId,
  notify,
  type Outcome,
  returnAddress,
  topUpAtOnce,
  transactionOf,
  verdictOn,
  withTopUp,
} from './merchant.ts'
import { callOf, holds, payGateForm } from './pageGateways.ts'

/**
 * What a handler gets. The params are those of the request, put beside it for handlers that need
 * nothing else from it.
 */
type Call = { world: World; request: ApiRequest; params: ApiRequest['params']; driver: Driver }
/**
 * An answer may be a promise, because the bank can keep a call waiting.
 */
type Answer = (call: Call) => Reply | Promise<Reply>

/**
 * One reply object shared by all handlers and calls, so it must not be changed by the one that
 * returns it.
 */
const NO_CARD = refusal('There is no such card')

/** Asks the bank. If the bank is set to be silent, it answers once another answer is chosen at the desk. */
async function askBank(world: World): Promise<Outcome> {
  const { answer, waiting } = bankIn(world)
  // Each waiting call adds its own resolver, so several can hang at once. An answer other than
  // "silent" is itself the outcome.
  return answer === 'silent' ? new Promise(resolve => waiting.push(resolve)) : answer
}

/**
 * Makes a handler that lists the driver's cards of one gateway under the field name its client
 * expects. The shown function picks the parts of a card that go into the reply.
 */
const listing =
  (gateway: string, field: string, shown: (card: Card) => unknown): Answer =>
  ({ driver }) =>
    success({ [field]: cardsOf(driver, gateway).map(shown) })

/**
 * For gateways that keep a single card: tells whether there is one and, if so, gives its token and
 * last four digits.
 */
const oneCard =
  (gateway: string): Answer =>
  ({ driver }) => {
    const [card] = cardsOf(driver, gateway)
    return success(
      card
        ? { token_added: 'Y', id: card.token, cardNumber: `XXXX XXXX XXXX ${card.last4}` }
        : { token_added: 'N' },
    )
  }

/**
 * Makes a handler that moves a card from the vault to the driver's list. The token must have been
 * made by tokenize before.
 */
const adding =
  (gateway: string, most: number): Answer =>
  ({ driver, params }) => {
    const [card, cards] = [vault.get(String(params.token)), cardsOf(driver, gateway)]
    if (!card) return NO_CARD
    // Checked before the card goes in, so with a limit of 3 the third card is still accepted and
    // the fourth refused.
    if (cards.length >= most) return refusal('No more cards can be kept')
    // The card goes straight into the list that cardsOf returned; nothing is written back
    // afterwards.
    cards.push(card)
    return success({})
  }

/** The card that a call names. If the gateway only stores one card, it is that one. */
function cardFor({ driver, params }: Call, gateway: string, field?: string): Card | undefined {
  // With a field the token must match exactly, and a call that lacks the parameter finds nothing
  // instead of falling back to the first card.
  return cardsOf(driver, gateway).find(({ token }) => !field || token === params[field])
}

const deleting =
  (gateway: string, field?: string): Answer =>
  call => {
    const [card, cards] = [cardFor(call, gateway, field), cardsOf(call.driver, gateway)]
    // This check also protects the list: indexOf gives -1 for a missing card, and splice(-1, 1)
    // would remove the last one.
    if (!card) return NO_CARD
    cards.splice(cards.indexOf(card), 1)
    return success({})
  }

/**
 * Charges a saved card. With `numberField` a charge that the bank declines is a normal answer, not a refusal of the
 * call.
 */
const charging =
  (
    gateway: string,
    { field, needsCvv, numberField }: { field?: string; needsCvv?: true; numberField?: string },
  ): Answer =>
  async call => {
    // The card and, where needed, its code are checked before the bank is asked, so these refusals
    // leave no top-up behind.
    const card = cardFor(call, gateway, field)
    if (!card) return NO_CARD
    if (needsCvv && call.params.cvv !== card.cvv) return refusal('The security code is wrong')
    // Only "paid" counts as success. A "pending" bank is treated as a refusal here, since the
    // top-up is settled at once.
    const isPaid = (await askBank(call.world)) === 'paid'
    // A declined charge is recorded too, so verdictOn has an entry to report on in both cases.
    const entry = topUpAtOnce(call.driver, call.params.amount, isPaid ? 'paid' : 'refused')
    return isPaid || numberField ? success(verdictOn(entry, numberField)) : refusal('The card was declined')
  }

/** Charges the driver's mobile-money account for a top-up that was announced. */
const chargingPhone =
  (idField: string): Answer =>
  ({ world, driver, params }) => {
    // The number must be the driver's own, written with the country code but without the plus
    // sign.
    if (params.mobile !== mobileOf(driver)) return refusal('This number has no account')
    return withTopUp(driver, params[idField], params.amount, async entry => {
      // The outcome is passed to notify before verdictOn looks at the entry; in the other order
      // the reply would describe the top-up before the bank's answer.
      notify(driver, entry, await askBank(world))
      return success(verdictOn(entry))
    })
  }

/**
 * Drops the first character of the dial code, the plus sign: "+44" and "700" give "44700".
 */
const mobileOf = ({ user }: Driver) => user.dial_code.slice(1) + user.phone_number

/**
 * Pays with the one card in the paygate list. Without a transaction_id there is no announced
 * top-up, so it is charged at once like any saved card. With one, the bank either answers directly
 * or, if it asks the payer, the reply leads to a checkout page and the top-up stays open until
 * that page ends.
 */
const payWithVault: Answer = call => {
  const { world, request, driver, params } = call
  if (!params.transaction_id) return charging('paygate', { numberField: 'payment_success' })(call)
  if (!cardFor(call, 'paygate') || !params.cvv) return NO_CARD
  return withTopUp(driver, params.transaction_id, params.amount, async entry => {
    if (!bankIn(world).asksPayer) {
      notify(driver, entry, await askBank(world))
      return success(verdictOn(entry, 'payment_success'))
    }
    // The form gives both the fields for the reply and the test for what is later posted to the
    // page, so the two belong to the same form.
    const [{ reply, accepts }, callback_url] = [payGateForm(), returnAddress(request, 'paygate')]
    const url = checkoutAddress(world, request, {
      gateway: '3-D Secure',
      subject: `Pay ${params.amount}`,
      method: 'POST',
      accepts,
      // Runs when the payer finishes the page, long after the reply below. It settles the entry
      // and returns the address to which the payer goes next.
      end(outcome) {
        notify(driver, entry, outcome)
        return `${callback_url}?checked`
      },
    })
    return success({ ...reply, url, callback_url })
  })
}

/**
 * An outcome that is not listed, such as a refusal, becomes "requires_payment_method" where this
 * table is used.
 */
const INTENT_STATUS: Partial<Record<Outcome, string>> = { paid: 'succeeded', pending: 'processing' }

/**
 * Each key is the method and the path of a call, separated by a space; the end of the module turns
 * every entry into a route. The handlers made by listing, oneCard, adding, deleting and charging
 * work together through the gateway name, so a gateway must use the same name in all its entries.
 */
const answers: Record<string, Answer> = {
  'GET v3/merchant/settings': () =>
    success({
      MERCHANT_TRANSACTION_PASSWORD: merchant.secret,
      FAC_MERCHANT_PASSWORD: merchant.secret,
      FAC_MERCHANT_NUMBER: merchant.id,
      FAC_ACQUIRER_ID: '464748',
      GREENPAY_PUBLIC_KEY: cardKeys().publicKey.export({ type: 'spki', format: 'pem' }),
    }),

  'GET v3/stripe/config'({ driver }) {
    const client_secret = newId('seti')
    // The later step knows only the client_secret, so the function stored under it remembers which
    // driver gets the card.
    setupIntents.set(client_secret, card => cardsOf(driver, 'stripe').push(card))
    return success({ stripe_key: 'pk_local', client_secret })
  },
  'POST v3/stripe/cardlist': listing('stripe', 'Card', ({ token, last4 }) => ({ id: token, last4 })),
  'POST v3/stripe/deletecard': deleting('stripe', 'card_id'),
  'POST v3/stripe/wallet_payment': charging('stripe', { field: 'card_id' }),
  'POST v3/stripe/p24token': ({ world, request, driver, params }) =>
    withTopUp(driver, params.transaction_id, params.amount, entry => {
      const client_secret = newId('pi')
      // The object is stored in paymentIntents and changed later by end. The status must be set on
      // this same object, as a replacement would leave the stored one at "requires_action".
      const intent = {
        status: 'requires_action',
        // The return address is known only when the payment page is opened, so the checkout is
        // made then and not with the intent.
        open: (returnUrl: string) =>
          checkoutAddress(world, request, {
            gateway: 'Przelewy24',
            subject: `Pay ${params.amount}`,
            end(outcome) {
              notify(driver, entry, outcome)
              intent.status = INTENT_STATUS[outcome] ?? 'requires_payment_method'
              return returnUrl
            },
          }),
      }
      paymentIntents.set(client_secret, intent)
      return success({ client_secret })
    }),

  'GET v3/fiserv/get_config': () => success({ api_key: merchant.key, secret_key: merchant.secret }),
  'GET v3/fiserv/cardlist/:user_id': listing('fiserv', 'payment_methods', ({ token }) => token),
  'POST v3/fiserv/addcard': adding('fiserv', 3),
  'DELETE v3/fiserv/deletecard': deleting('fiserv', 'card_id'),
  'POST v3/fiserv/wallet_payment': charging('fiserv', { field: 'card_id', needsCvv: true }),
  'POST v3/fiserv/get_url': ({ world, driver, params }) =>
    withTopUp(driver, params.transaction_id, params.amount, async entry => {
      // The expiry loses its slash and the century: both "12/30" and "12/2030" become "1230". In
      // "12/20" the 20 is kept, because two digits must remain at the end.
      const card = tokenize(
        withoutBlanks(params.card_no),
        String(params.expiry).replace(/\/(20)?(?=\d\d$)/, ''),
        params.cvv,
      )
      // Details that tokenize does not accept are refused without asking the bank.
      notify(driver, entry, card ? await askBank(world) : 'refused')
      // Read after notify, which settles the entry. Only the state "failed" is reported as
      // DECLINED.
      return success({ payment_status: entry.state === 'failed' ? 'DECLINED' : 'COMPLETED' })
    }),

  'GET v3/flutter_wave/config': ({ request }) =>
    success({
      encryption_key: merchant.secret,
      key: merchant.key,
      currency: 'NGN',
      return_url: returnAddress(request, 'flutter_wave'),
    }),
  'GET v3/flutter_wave/cardlist/:user_id': listing('flutterwave', 'payment_methods', ({ token }) => ({
    token,
  })),
  'GET v3/flutter_wave/verify/:token': adding('flutterwave', 1),
  'DELETE v3/flutter_wave/deletecard': deleting('flutterwave', 'card_id'),
  'POST v3/flutter_wave/wallet_payment': charging('flutterwave', { field: 'card_id' }),

  'GET v3/paymentsos/config': () =>
    success({
      'app-id': merchant.id,
      'public-key': merchant.key,
      'api-version': '1.3.0',
      'x-payments-os-env': 'test',
    }),
  'GET v3/paymentsos/cardlist/:user_id': listing('paymentsos', 'payment_methods', ({ token, last4 }) => ({
    token,
    last_4_digits: last4,
  })),
  'POST v3/paymentsos/addcard': adding('paymentsos', 3),
  'DELETE v3/paymentsos/deletecard': deleting('paymentsos', 'card_id'),
  'POST v3/paymentsos/wallet_payment': charging('paymentsos', { field: 'card_id', needsCvv: true }),

  'GET v3/paygate/paygate_vault_config': () =>
    success({ paygate_id: merchant.id, password: merchant.secret }),
  'GET v3/paygate/paygate_vault': oneCard('paygate'),
  'POST v3/paygate/paygate_vault': adding('paygate', 1),
  'DELETE v3/paygate/paygate_vault': deleting('paygate', 'id'),
  'POST v3/paygate/paygate_make_payment': payWithVault,

  'GET v3/paystack/get_config': () => success({ key: merchant.key }),
  'GET v3/paystack/get_token': oneCard('paystack'),
  'DELETE v3/paystack/delete_token': deleting('paystack'),
  'POST v3/paystack/wallet_payment': charging('paystack', {}),

  'GET v3/sangapay/get_payment_data'({ request, driver }) {
    const { first_name, last_name, email, dial_code, phone_number } = driver.user
    const order_id = newId('order')
    // The same object is the reply to the app and the pattern for the checkout: accepts compares
    // what the page is sent with these fields, so they must not change in between.
    const form = {
      order_id,
      name: `${first_name} ${last_name}`,
      email,
      phone: dial_code + phone_number,
      hash: digest('sha256', merchant.secret + order_id),
      return_url: returnAddress(request, 'sangapay'),
    }
    const end = (outcome: Outcome) => {
      if (outcome !== 'paid') return `${form.return_url}?status_id=0&msg=The+card+was+declined%21`
      // Replaces the first card, or adds one to an empty list, so saving again does not pile up
      // cards. It is kept as "senangpay", the name under which the token routes and the wallet
      // payment look for it.
      cardsOf(driver, 'senangpay').splice(0, 1, { token: newId('card'), last4: '4242' })
      return `${form.return_url}?status_id=1&msg=Done`
    }
    // The checkout is opened under the order_id before the reply goes out, so it is ready when the
    // app posts the form. Nothing is charged here; a paid outcome only saves the card.
    openCheckout(
      {
        gateway: 'SenangPay',
        subject: 'Save your card',
        method: 'POST',
        accepts: sent => holds(sent, form),
        end,
      },
      order_id,
    )
    return success(form)
  },
  'GET v3/sangapay/token': oneCard('senangpay'),
  'DELETE v3/sangapay/token/:user_id': deleting('senangpay', 'id'),
  'POST v3/sangapay/wallet_payment': charging('senangpay', { numberField: 'payment_sucess' }),

  'GET v3/fac/get_config': ({ request }) =>
    success({
      sale_url: `${ownOrigin(request)}/gateways/fac/sale`,
      currency_code: '840',
      merchant_response_url: returnAddress(request, 'fac'),
      power_tranz_id: merchant.id,
      power_tranz_password: merchant.secret,
      host: request.headers.host,
    }),

  'GET api/v3/cxpay/getconfig': () =>
    success({ sdk_key: cardKeys().publicKey.export({ type: 'spki', format: 'der' }).toString('base64') }),
  async 'POST api/v3/cxpay/wallet_payment'({ world, driver, params }) {
    // The card arrives as base64 of JSON that was encrypted with the public key from
    // cxpay/getconfig. Padding is OAEP with SHA-256, and the sender must use the same hash;
    // otherwise privateDecrypt throws and no top-up is made.
    const sealed = Buffer.from(String(params.encrypted_card_data), 'base64')
    const { card_number, exp, cvv } = JSON.parse(
      String(privateDecrypt({ key: cardKeys().privateKey, oaepHash: 'sha256' }, sealed)),
    )
    const outcome = tokenize(card_number, exp, cvv) ? await askBank(world) : 'refused'
    return success(verdictOn(topUpAtOnce(driver, params.amount, outcome), 'payment_success'))
  },

  'POST v3/safari/payment': chargingPhone('transaction_id'),
  'POST v3/c_grate/payment': chargingPhone('reference'),
  'POST v3/c_grate/verify_payment': ({ driver, params }) =>
    transactionOf(driver, params.reference) ? success({}) : refusal('No such payment'),
  async 'POST v3/safari/withdraw'({ world, driver, params }) {
    const entry = transactionOf(driver, params.transaction_id)
    const payout = Number(params.amount)
    // A withdrawal has a negative amount, hence the minus sign. For an entry of -50 a payout of 50
    // or 20 passes, while 60, 0 or text that is no number is refused. A top-up of 50 can never
    // pass, as no payout is above 0 and at most -50. An unknown id has no state and fails the
    // first test.
    if (entry?.state !== 'pending' || !(payout > 0 && payout <= -entry.amount))
      return refusal('No such withdrawal is open')
    if (params.mobile !== mobileOf(driver) || !params.name) return refusal('This number has no account')
    // The outcome reaches the driver through notify; the reply itself is the same whether the bank
    // pays or not.
    notify(driver, entry, await askBank(world))
    return success({})
  },
  'GET v3/pegpay/validatephone': ({ driver, params }) =>
    success({ verified: params.phone_number === driver.user.phone_number ? 'Y' : 'N' }),
  'POST v3/pegpay/pegpay_wallet_payment': async ({ world, driver, params }) =>
    success(verdictOn(topUpAtOnce(driver, params.amount, await askBank(world)))),
  'POST v3/asia_hawala/payment': ({ world, driver, params }) =>
    withTopUp(driver, params.transaction_id, params.amount, async entry => {
      // The bank's answer has to be applied first, because the reply depends on the state of the
      // entry.
      notify(driver, entry, await askBank(world))
      return entry.state === 'done' ? success({}) : refusal('The payment was declined')
    }),
}

export const cardRoutes: Route[] = Object.entries(answers).map(([call, answer]) => ({
  ...callOf(call),
  // Routes are called with three separate arguments, the handlers above with one Call, so this
  // function translates between them.
  answer: (world: World, request: ApiRequest, driver: Driver) =>
    answer({ world, request, params: request.params, driver }),
}))
