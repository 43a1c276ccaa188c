/*
 * Plays the gateways at which a driver pays on a page, together with the platform's calls around
 * them. Rows of a table become routes that check an open top-up, register a checkout and reply
 * with the page's address and the return address. When the driver answers, the checkout's `end`
 * passes the outcome to `notify` and gives the next address; the confirming calls then read the
 * state of the wallet entry. AmBank, RazorPay and the gateways' own screens differ too much for
 * the table and have routes of their own. Their results are partly kept in maps in memory, which
 * all worlds share.
 */
import { companyIn } from '../../core/company.ts'
import { type Driver, driverWithId } from '../../core/drivers.ts'
import { file, plain, problem, refusal, success } from '../../core/http.ts'
import { otherOrigin } from '../../core/origins.ts'
import type { Route } from '../../core/Route.ts'
import {
  type Checkout,
  checkoutAddress,
  type Form,
  forwardingAddress,
  openCheckout,
  rejection,
  showCheckout,
} from './checkout.ts'
import {
  digest,
  merchant,
  newId,
  notify,
  type Outcome,
  returnAddress,
  transactionOf,
  verdictOn,
  withTopUp,
} from './merchant.ts'

/**
 * Method and path with one blank between them, as `callOf` splits them.
 */
type Call = `${'GET' | 'POST'} ${string}`

/**
 * What a form builder gets. The amount is text, because hashes and comparisons work on its exact
 * characters: "10" and "10.0" are different there.
 */
type Started = { id: string; amount: string; back: string; driver: Driver; currency: string }

/**
 * One row of the table. The fields picked from `Checkout` are handed on unchanged to the checkout
 * that `startRoute` opens.
 */
type PageGateway = Pick<Checkout, 'method' | 'standsAlone' | 'asksPosition' | 'bank'> & {
  name: string
  /** The page is opened through a page of the platform. */
  isForwarded?: true
  /**
   * The second segment of the path also names the gateway in the return address:
   * "v3/paypal/get_url" leads back to "returned/paypal". Changing the path therefore changes that
   * address too.
   */
  start: Call
  /**
   * Parameters that are required besides `transaction_id`, which `startRoute` adds itself.
   */
  needs?: string[]
  /** Reads the amount from the parameters, if it is not in "amount" or stands there in cents. */
  amountIn?(params: Form): unknown
  /**
   * The phone sends the amount converted by the company's exchange rate. This has no effect if the
   * company has no second currency.
   */
  isInSecondCurrency?: true
  /** The names of two fields in the reply: the address of the page, and the return address. */
  fields: [page: string, back: string]
  /** The call that asks how a payment went. Two gateways may share one. */
  confirm: Call
  /** The field that says "paid", if it is not "payment_done". */
  numberField?: string
  /** More fields for the reply, and the check that the gateway makes of the posted form. */
  form?(payment: Started): { reply: object; accepts(form: Form): boolean }
}

/**
 * Compares strictly, without converting: the number 5 does not match "5". Fields that are not
 * wanted are ignored, and an empty `wanted` matches any form.
 */
export const holds = (form: Form, wanted: Form): boolean =>
  Object.entries(wanted).every(([name, value]) => form[name] === value)

/** The platform sends the whole form, with a checksum over its request id. */
export function payGateForm() {
  // Each call makes a new id, and `accepts` remembers the fields made from it. A form from one
  // start is thus rejected at the checkout of another.
  const pay_request_id = newId('req')
  const fields = { PAY_REQUEST_ID: pay_request_id, CHECKSUM: digest('md5', pay_request_id + merchant.secret) }
  return {
    reply: { pay_request_id, post_data: String(new URLSearchParams(fields)) },
    accepts: (form: Form) => holds(form, fields),
  }
}

/**
 * The reply and the check use the same `sign`, which joins its values with "~" in the order given.
 * Changing the order in one place only would make honest forms fail.
 */
function payUForm({ id, amount, back, driver, currency }: Started) {
  const sign = (...values: unknown[]) => digest('md5', values.join('~'))
  return {
    reply: {
      merchant_id: merchant.id,
      account_id: '512321',
      reference_code: id,
      transaction_id: id,
      amount,
      currency,
      api_key: merchant.key,
      signature: sign(merchant.key, merchant.id, id, amount, currency),
      confirmation_url: `${back}/confirmation?merchant=${merchant.id}&reference=${id}`,
    },
    // The signature is worked out again from the posted fields. The fields that it does not cover,
    // such as the buyer's email and the return address, are compared one by one.
    accepts: (form: Form) =>
      form.signature === sign(form.ApiKey, form.merchantId, form.referenceCode, form.amount, form.currency) &&
      holds(form, { ApiKey: merchant.key, buyerEmail: driver.user.email, responseUrl: back, tax: '0' }) &&
      String(form.confirmationUrl).endsWith(`&reference=${id}`),
  }
}

function payUIndiaForm({ id, amount, back, driver: { user } }: Started) {
  // The run of bars keeps the places of fields that are left empty before the secret. Their number
  // is part of the hashed text, so one bar more or less changes the hash.
  const hashOf = (...values: unknown[]) =>
    digest('sha512', `${values.join('|')}|||||||||||${merchant.secret}`)
  // The failure address differs from the return address in its last segment: "returned/payu_in"
  // becomes "returned/failure". `startRoute` finds it in this reply and sends a refused driver
  // there.
  return {
    reply: {
      merchant_key: merchant.key,
      transaction_id: id,
      amount,
      first_name: user.first_name,
      email: user.email,
      phone: user.dial_code + user.phone_number,
      success_url: back,
      failure_url: back.replace('payu_in', 'failure'),
      hash: hashOf(merchant.key, id, amount, 'Topup', user.first_name, user.email),
    },
    // The hash is taken over the posted product name, so the phone has to send "Topup", the word
    // that went into the hash of the reply.
    accepts: (form: Form) =>
      form.hash === hashOf(form.key, form.txnid, form.amount, form.productinfo, form.firstname, form.email) &&
      holds(form, { phone: user.dial_code + user.phone_number, surl: back }),
  }
}

const asiaHawalaForm = ({ id, amount, back, currency }: Started) => ({
  reply: { merchant_key: merchant.key },
  // There is no hash here. Each field must equal the value from the start of the payment, and the
  // amount must be the same text.
  accepts: (form: Form) =>
    holds(form, {
      merchantkey: merchant.key,
      currency_code: currency,
      amount,
      transactionid: id,
      notify_url: back,
    }),
})

const described = { needs: ['description'] }
/**
 * `as const` keeps the type "POST"; as a plain string it would not fit the method of a checkout.
 */
const posted = { method: 'POST' } as const

// biome-ignore format: a row a gateway
const gateways: PageGateway[] = [
  { name: 'DragonPay', start: 'POST v3/dragonpay/dragonpaygeturl', fields: ['postback_url', 'call_back_url'], confirm: 'POST v3/dragonpay/view', ...described, ...posted },
  { name: 'TouchNGo', start: 'POST v3/touchngo/touchngo_get_payment_data', fields: ['checkout_url', 'return_url'], confirm: 'POST v3/touchngo/touchngo_get_order_info', numberField: 'payment_success', bank: 'window' },
  { name: 'PesaPal', start: 'GET v3/pesapal/pesapal_get_url', fields: ['payment_url', 'return_url'], confirm: 'POST v3/pesapal/view', numberField: 'payment_success' },
  { name: 'Flutterwave', start: 'GET v3/flutter_wave/flutter_wave_get_url', fields: ['url', 'callback_url'], confirm: 'POST v3/flutter_wave/view', ...described },
  { name: 'Mobile Money Ghana', start: 'GET v3/flutter_wave/flutter_wave_momo_ghana', fields: ['url', 'callback_url'], confirm: 'POST v3/flutter_wave/view', needs: ['network'] },
  { name: 'Paystack', start: 'GET v3/paystack/paystack_get_url', fields: ['url', 'callback_url'], confirm: 'POST v3/paystack/paystack_get_order_info' },
  { name: 'PayGate PayHost', start: 'GET v3/paygate/paygate_payhost_get_url', fields: ['url', 'callback_url'], confirm: 'POST v3/paygate/paygate_payhost_get_order_info', numberField: 'payment_success', form: payGateForm, ...posted },
  { name: 'PayGate', start: 'GET v3/paygate/paygate_get_url', fields: ['url', 'callback_url'], confirm: 'POST v3/paygate/paygate_get_order_info', numberField: 'payment_success', form: payGateForm, ...posted },
  { name: 'HesabPay', start: 'GET v3/hesab/hesab_get_url', fields: ['payment_url', 'return_url'], confirm: 'POST v3/hesab/view', ...posted, asksPosition: true },
  { name: 'GreenPay', start: 'POST v3/greenpay/get_url', fields: ['url', 'callback_url'], confirm: 'POST v3/greenpay/view', numberField: 'payment_sucess', ...described },
  { name: 'PayPal', start: 'GET v3/paypal/get_url', fields: ['url', 'return_url'], confirm: 'POST v3/paypal/view', ...described, standsAlone: true },
  { name: 'TiloPay', start: 'GET v3/tilopay/get_url', fields: ['url', 'return_url'], confirm: 'POST v3/tilopay/view', ...described },
  { name: 'BillPlz', start: 'GET v3/billplz/get_url', fields: ['url', 'return_url'], confirm: 'POST v3/billplz/view', ...described, isInSecondCurrency: true },
  { name: 'TheTeller', start: 'POST v3/theteller/config', fields: ['checkout_url', 'callback_url'], confirm: 'POST v3/theteller/view', ...described },
  { name: 'FAC', start: 'GET v3/fac/get_url', fields: ['payment_url', 'return_url'], confirm: 'GET v3/fac/confirm_payment', amountIn: ({ amount }) => /^\d{12}$/.test(String(amount)) && Number(amount) / 100, bank: 'frame' },
  { name: 'PayNow', start: 'GET v3/paynow/get_url', fields: ['redirectUrl', 'returnUrl'], confirm: 'POST v3/paynow/view', needs: ['email'], isInSecondCurrency: true },
  { name: 'FastPay', start: 'POST v3/fastpay/get_url', fields: ['redirectUrl', 'returnUrl'], confirm: 'POST v3/fastpay/view', ...described },
  { name: 'telebirr', start: 'POST v3/telebirr/get_url', fields: ['toPayUrl', 'returnUrl'], confirm: 'POST v3/telebirr/view', needs: ['subject'], amountIn: params => params.totalAmount, isForwarded: true },
  { name: 'DPO', start: 'GET v3/dpo/get_url', fields: ['payment_url', 'return_url'], confirm: 'POST v3/dpo/view', ...described },
  { name: 'PayU', start: 'GET v3/payu/payu_get_url', fields: ['payment_url', 'return_url'], confirm: 'POST v3/payu/view', numberField: 'payment_success', form: payUForm, ...posted },
  { name: 'PayU India', start: 'GET v3/payu_in/get_url', fields: ['payment_url', 'return_url'], confirm: 'POST v3/payu_in/view', form: payUIndiaForm, ...described, ...posted },
  { name: 'Asia Hawala', start: 'POST v3/asiahawala/get_url', fields: ['url', 'callback_url'], confirm: 'POST v3/asiahawala/view', numberField: 'payment_sucess', form: asiaHawalaForm, ...posted },
]

/** The calls that ask how a payment went, for gateways that start in another way. */
const otherConfirmations: Pick<PageGateway, 'confirm' | 'numberField'>[] = [
  { confirm: 'POST v3/fac/view' },
  { confirm: 'POST v3/razorpay/view' },
  { confirm: 'POST v3/fiserv/view' },
  { confirm: 'POST v3/safari/view' },
  { confirm: 'POST molpay/view', numberField: 'payment_sucess' },
  { confirm: 'POST razorpay/view', numberField: 'payment_sucess' },
]

/**
 * Keyed by call, so the two gateways that share "v3/flutter_wave/view" yield one route. The last
 * row wins, so rows that share a call must agree on `numberField`.
 */
const confirmations = new Map(
  [...gateways, ...otherConfirmations].map(({ confirm, numberField }) => [confirm, numberField]),
)

/**
 * "GET v3/dpo/get_url" gives the method "GET" and the path "v3/dpo/get_url". The method is cast
 * and not checked.
 */
export function callOf(call: string) {
  const [method, path = ''] = call.split(' ')
  return { method: method as Route['method'], path }
}

/** Milliseconds until others hear of a payment that the driver has confirmed at his bank. */
const BANK_DELAY = 5000

/**
 * With a bank, the driver is sent on at once while the news follows five seconds later. A phone
 * that asks in between gets "F", since the entry is neither done nor marked as delayed. `unref`
 * lets the process end without waiting for the timer.
 */
function spread(news: () => void, { bank }: Pick<Checkout, 'bank'>): void {
  if (bank) setTimeout(news, BANK_DELAY).unref()
  else news()
}

/**
 * What the pattern does not name stays in `gateway`: the display options, `amountIn` and the two
 * flags among them.
 */
const startRoute = ({ name, start, needs = [], fields, form, ...gateway }: PageGateway): Route => ({
  ...callOf(start),
  needs: ['transaction_id', ...needs],
  answer(world, request, driver) {
    const { params } = request
    const { currency, secondary_currency, exchange_rate } = companyIn(world).settings
    // With a rate of 4, a top-up of 10 must be asked for as 40. `withTopUp` multiplies the entry's
    // amount by this before it compares.
    const rate = gateway.isInSecondCurrency && secondary_currency ? Number(exchange_rate) : 1
    // `??` falls back only on null or undefined. FAC's "000000001250" gives 12.5, but text of
    // another form gives false, which becomes "false", then NaN in `withTopUp`, and is refused.
    const amount = String(gateway.amountIn?.(params) ?? params.amount)
    const id = String(params.transaction_id)
    const back = returnAddress(request, String(start.split('/')[1]))
    // Without a form builder both are undefined. The checkout then opens without a check, and the
    // reply holds just the two addresses.
    const { reply, accepts } = form?.({ id, amount, back, driver, currency: String(currency) }) ?? {}
    // Only a reply with a `failure_url` gives an address here. Otherwise the value is falsy, and
    // `end` falls back on the usual return address.
    const failure = reply && 'failure_url' in reply && String(reply.failure_url)
    return withTopUp(
      driver,
      id,
      amount,
      entry => {
        const checkout: Checkout = {
          ...gateway,
          gateway: name,
          subject: `Pay ${amount}`,
          accepts,
          // The outcome is handed to `spread` before the address is returned. Without a bank the
          // top-up is therefore up to date when the driver arrives at the next page.
          end(outcome) {
            spread(() => notify(driver, entry, outcome), gateway)
            return `${(outcome === 'refused' && failure) || back}?reference=${id}`
          },
        }
        // Either way the checkout is registered under a new token. A forwarded one gets an address
        // of the platform, which redirects to the gateway's page.
        const page = gateway.isForwarded
          ? forwardingAddress(request, checkout)
          : checkoutAddress(world, request, checkout)
        // The address of a real page often contains the return address.
        return success({ ...reply, [fields[0]]: `${page}?return=${back}`, [fields[1]]: back })
      },
      rate,
    )
  },
})

/**
 * The payments that the bank knows, by the merchant's transaction ids. When the phone asks the platform, the platform
 * asks the bank.
 */
const bankPayments = new Map<string, { amount: number; outcome: Outcome }>()

/**
 * The payment window stores the bank's result, and the confirming call carries it over to the
 * top-up. Until the phone makes that call, the top-up does not change.
 */
const bankRoutes: Route[] = [
  {
    method: 'POST',
    path: '/gateways/ambank/BPG/admin/payment/PaymentWindow.jsp',
    for: 'anyone',
    answer(_, request) {
      const { SECURE_SIGNATURE, ...fields } = request.params
      // The signature depends on the order of the values, so they are sorted by field name: AMOUNT
      // comes before MERCHANT_TRANID, and that before RETURN_URL. Every posted field but the
      // signature itself counts.
      const values = Object.keys(fields)
        .toSorted()
        .map(name => fields[name])
      if (SECURE_SIGNATURE !== digest('sha512', merchant.secret + values.join('')))
        return rejection('The signature is wrong.')
      // The token is made here because the page is shown in this same reply, and `openCheckout`
      // would give back only a path.
      const token = newId('pay')
      const end = (outcome: Outcome) => {
        // Stored under the merchant's id, so a second payment with the same id replaces the first.
        bankPayments.set(String(fields.MERCHANT_TRANID), { amount: Number(fields.AMOUNT), outcome })
        return `${fields.RETURN_URL}?MERCHANT_TRANID=${fields.MERCHANT_TRANID}`
      }
      openCheckout({ gateway: 'AmBank', subject: `Pay ${fields.AMOUNT}`, ...posted, end }, token)
      return showCheckout(token, request)
    },
  },
  {
    ...callOf('POST v3/ambank/ambankconfirm'),
    needs: ['transaction_id'],
    answer(_, { params: { transaction_id: id } }, driver) {
      const [entry, seen] = [transactionOf(driver, id), bankPayments.get(String(id))]
      // The bank's outcome counts only if it is for the amount of the top-up. Without a match the
      // reply gives the present state, and for an unknown transaction it says "not paid".
      if (entry && seen?.amount === entry.amount) notify(driver, entry, seen.outcome)
      return success(verdictOn(entry))
    },
  },
]

/**
 * The gateway's checkout script. It posts the options that it gets from the merchant's page to the page of the order.
 */
const checkoutScript = (origin: string) => `window.Razorpay = function (options) {
  this.open = () => addEventListener('DOMContentLoaded', () => {
    const form = Object.assign(document.createElement('form'), { method: 'POST', action: '${origin}/gateways/checkout/' + options.order_id })
    form.append(Object.assign(document.createElement('input'), { type: 'hidden', name: 'options', value: JSON.stringify(options) }))
    document.body.append(form)
    form.submit()
  })
}`

/**
 * The phone fetches the settings and an order, and its page loads the script, which posts the
 * options to the checkout that bears the order's id.
 */
const razorPayRoutes: Route[] = [
  {
    ...callOf('GET /gateways/razorpay/checkout.js'),
    for: 'anyone',
    answer: (world, request) => file('text/javascript', checkoutScript(otherOrigin(world, request))),
  },
  {
    ...callOf('GET v3/razorpay/config'),
    answer: (world, request) =>
      success({
        app_key: 'rzp_public',
        company_name: companyIn(world).name,
        return_url: returnAddress(request, 'razorpay'),
        currency: 'INR',
        logo_url: '',
      }),
  },
  {
    ...callOf('GET v3/razorpay/order'),
    needs: ['amount', 'transaction_id', 'description'],
    answer(world, request, driver) {
      const { secondary_currency, exchange_rate } = companyIn(world).settings
      const { transaction_id, amount } = request.params
      const { first_name, last_name, email, phone_number } = driver.user
      // The amount is in hundredths. Rounding is needed because 19.99 * 100 falls just short of
      // 1999 in floating point.
      const order = { order_id: newId('order'), transaction_id, amount: Math.round(Number(amount) * 100) }
      const full_name = `${first_name} ${last_name}`
      // Filled by `accepts` and read by `end`. This works because the page with the answer buttons
      // is shown only after the form has been accepted.
      let back = ''
      const accepts = (form: Form) => {
        const options = JSON.parse(String(form.options))
        back = options.callback_url
        // `holds` compares strictly, so the options must carry the amount as text: "1999", not
        // 1999.
        return (
          holds(options, { key: 'rzp_public', amount: String(order.amount) }) &&
          options.prefill.name === full_name
        )
      }
      return withTopUp(
        driver,
        transaction_id,
        amount,
        entry => {
          const end = (outcome: Outcome) => {
            notify(driver, entry, outcome)
            return `${back}/?order=${order.order_id}`
          }
          // The order id serves as the token, since the checkout script builds the page's address
          // from it.
          openCheckout(
            { gateway: 'RazorPay', subject: `Pay ${amount}`, ...posted, accepts, end },
            order.order_id,
          )
          return success({ ...order, user_info: { full_name, email, phone_number } })
        },
        secondary_currency ? Number(exchange_rate) : 1,
      )
    },
  },
]

/** The results of payments that were made in the gateways' own screens. */
const nativeOutcomes = new Map<string, Outcome>()

/** Which of these gateways has a bank ask the driver. */
const NATIVE_BANKS: Record<number, Checkout['bank']> = { 7: 'frame' }

/** Stands for the screens that gateways have in their own software on a phone, with the platform's calls for them. */
const nativeRoutes: Route[] = [
  {
    ...callOf('POST /gateways/native'),
    for: 'anyone',
    needs: ['amount', 'transaction_id', 'selectedPaymentGatewayId', 'email'],
    answer(world, request) {
      const { amount, transaction_id, selectedPaymentGatewayId: gateway, ...fields } = request.params
      // Which field must be present depends on the gateway's number: 23 needs `apiuser`, and a
      // number that is not listed needs `email`. An empty value counts as missing.
      const needed = { 7: 'phone_no', 23: 'apiuser', 40: 'razorOrderId' }[Number(gateway)] ?? 'email'
      if (!fields[needed]) return problem(400, `${needed} is missing`)
      // The route is open to anyone and gets no driver, so he is found by the second part of the
      // transaction id: "a_42_b" gives "42".
      const driver = driverWithId(world, String(transaction_id).split('_')[1])
      const [id, return_url] = [newId('native'), returnAddress(request, 'native')]
      return withTopUp(driver, transaction_id, amount, entry => {
        // Kept apart because both `spread` and the checkout need the bank: the one to delay the
        // news, the other to show the frame.
        const shown = {
          gateway: 'Gateway screen',
          subject: `Pay ${amount}`,
          bank: NATIVE_BANKS[Number(gateway)],
        }
        const end = (outcome: Outcome) => {
          // Both records change in the same callback, so the gateway's status and the platform's
          // top-up do not contradict each other during the delay.
          spread(() => {
            nativeOutcomes.set(id, outcome)
            notify(driver, entry, outcome)
          }, shown)
          return return_url
        }
        const url = checkoutAddress(world, request, { ...shown, end })
        return plain({ id, url, return_url })
      })
    },
  },
  {
    ...callOf('GET /gateways/native/:id'),
    for: 'anyone',
    // 1 is paid and 2 is pending. The rest gives 3: refused, cancelled, not answered yet, or an
    // unknown id.
    answer: (_, { params }) =>
      plain({ paymentStatus: { paid: 1, pending: 2 }[String(nativeOutcomes.get(String(params.id)))] ?? 3 }),
  },
  {
    ...callOf('GET v3/theteller/config'),
    answer: () => success({ apiuser: 'sample', merchant_id: merchant.id }),
  },
  {
    ...callOf('GET v3/razorpay/razorpayorder'),
    needs: ['amount', 'transaction_id'],
    // Checks that the top-up is open and has this amount, but registers no checkout. The payment
    // itself goes through the native screen.
    answer: (_, { params: { transaction_id, amount } }, driver) =>
      withTopUp(driver, transaction_id, amount, () =>
        success({
          order_id: newId('order'),
          amount: Math.round(Number(amount) * 100),
          app_key: 'rzp_public',
          currency: 'INR',
        }),
      ),
  },
]

/**
 * Starting routes come from the rows, and confirming routes from the map, one for each different
 * call. The routes with their own logic follow.
 */
export const pageRoutes: Route[] = [
  ...gateways.map(startRoute),
  ...Array.from(
    confirmations,
    ([call, numberField]): Route => ({
      ...callOf(call),
      needs: call.includes('payhost') ? ['transaction_id', 'pay_request_id'] : ['transaction_id'],
      // Only reads the entry and changes nothing, so a phone may ask repeatedly. A paid entry
      // gives "C", a delayed one "P" and any other "F".
      answer(_, { params }, driver) {
        const entry = transactionOf(driver, params.transaction_id)
        return entry ? success(verdictOn(entry, numberField)) : refusal('No such transaction')
      },
    }),
  ),
  ...bankRoutes,
  ...razorPayRoutes,
  ...nativeRoutes,
]
