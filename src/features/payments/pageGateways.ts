/*
 * Leads a top-up through a gateway that shows its own web page. `apiBasedPayment` turns a
 * gateway's id into a route and opens it; for that route the table `pageGateways` holds `start`,
 * which yields the page, and the call with which `confirmPayment` asks for the result. Many
 * gateways get their `start` from `asking`, which needs one call and two field names; those that
 * sign, write a page or charge a card themselves have a function of their own. What `start`
 * returns matters again at the end: `confirmPayment` takes a `transaction_id` and a
 * `pay_request_id`, and a gateway may have replaced the first or supplied the second.
 */
import { PAYMENT_STATUS_FAILED } from '#/config/codes/Constants'
import * as codes from '#/config/codes/paymentCodes'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { FacConfig, PageParams, PaymentsParams } from '#/core/navigation/params/payments'
import { NoAnswer, orNothing } from '#/net/request/answerOf'
import { baseUrls } from '#/net/request/Environment'
import { AwsUtils } from '#/platform/AwsUtils'
import { askService } from '#/platform/http'
import { siteAddress } from '#/platform/siteAddress'
import type { WebViewSource } from '#/platform/WebView'
import { xml } from '#/platform/xml'
import { formOf } from './addresses'
import {
  askMerchantSettings,
  askPayments,
  type Call,
  gatewayAddress,
  generate_uuid,
  payer,
  type Reply,
  type SuccessField,
  statusOf,
} from './paymentService'

/**
 * `pageGateways` is mapped over this type, so a new route in `PaymentsParams` does not compile
 * until it has an entry there or is excluded here.
 */
export type PaymentRoute = Exclude<
  keyof PaymentsParams,
  'PaymentWebViewSenangpay' | 'PaystackRecurringWebViewCardVerification' | 'GatewayPage'
>

/** The page that a gateway shows, and how the application sees that it has ended. */
export type Page = {
  /** If this is missing, the payment is already made and only has to be confirmed. */
  source?: WebViewSource
  /**
   * Comes from the server's reply, or is built on the phone where the same address must also go
   * into a signed request or a sale.
   */
  returnUrl?: string
  /**
   * Filled in by `asking` alone, from the reply's `failure_url`. It stays undefined if the server
   * names none.
   */
  failureUrl?: string
  /** Replaces the id of the top-up. */
  transaction_id?: string
  /**
   * Some gateways find a payment by this id. It has to get from here to `confirmPayment`, which
   * sends it next to the `transaction_id`.
   */
  pay_request_id?: string
  /** The page may ask for the phone's position. */
  asksPosition?: true
}

/**
 * The id is required here, so the top-up's id must be known before `start` runs.
 */
type Started<Params = PageParams> = Params & { transaction_id: string }

export type PageGateway<Params = PageParams> = {
  /** Gets the page. Rejects if there is none. */
  start(payment: Started<Params>): Promise<Page>
  /**
   * Method and path in one text, which `askPayments` splits at the space.
   */
  confirm: Call
  /** If this is missing, the field is "payment_success". With "none" only `payment_done` counts. */
  successField?: SuccessField | 'none'
  /** In milliseconds. The gateway needs this long to tell the platform, once the driver is back. */
  delay?: number
  /** The gateway gets the amount in the company's second currency, if there is one. */
  isInSecondCurrency?: true
  /** "Pending" lasts only for seconds at this gateway, so the driver waits until it ends. */
  settlesSoon?: true
}

/**
 * The ways in which a gateway may depart from the plain call in `asking`. Without them the amount
 * and the id are sent, and the page is opened by its address alone.
 */
type Start = Pick<Page, 'asksPosition'> & {
  /** Gives more parameters besides the amount and the id, or others in their place. */
  send?(payment: Started): object
  /** The body with which the page is opened. With it the page is opened by a POST. */
  body?(reply: Reply, payment: Started): string | undefined
}

/**
 * The usual way to get a page: one call answers with the address of the page and the return address, in these two
 * fields.
 */
const asking =
  (call: Call, pageField: string, returnField: string, { send, body, asksPosition }: Start = {}) =>
  async (payment: Started): Promise<Page> => {
    // Both are sent under these names unless `send` gives the same names again.
    const { amount, transaction_id } = payment
    // `send` is spread last so that it wins. FAC uses this to put the amount in another form,
    // TeleBirr to blank it.
    const reply = await askPayments(call, { amount, transaction_id, ...send?.(payment) })
    const uri = reply[pageField]
    // `Number` accepts the status as text or as a number. A reply without a status gives NaN,
    // which differs from 429, so then the address alone decides.
    if (!uri || Number(reply.status) === 429) throw new Error('The gateway gives no page')
    // The test is whether there is a `body` function, not what it returns. Even an empty body
    // therefore leads to a POST.
    return {
      source: body ? { uri, method: 'POST', body: body(reply, payment) } : { uri },
      returnUrl: reply[returnField],
      failureUrl: reply.failure_url,
      pay_request_id: reply.pay_request_id,
      asksPosition,
    }
  }

/**
 * Startam bank requests use this text twice, in the signature and in the query, so both must keep
 * reading it from here.
 */
const TOP_UP = { description: 'Topup' }
const WALLET_TOP_UP = { description: 'Wallet Top up' }
const topUp: Start = { send: () => TOP_UP }
const walletTopUp: Start = { send: () => WALLET_TOP_UP }
/**
 * For pages that want a POST but no fields. Leaving `body` out instead would open them by address
 * only.
 */
const emptyPost: Start = { body: () => '' }
/**
 * The server has already written the form, and it is passed on unchanged.
 */
const wholeForm: Start = { body: reply => reply.post_data }

/**
 * Gives the amount in hundredths, filled up with zeros: '8.2' becomes '8.20', then '820', then
 * '000000000820'. `toFixed` has to come first, since without its two decimals '8.2' would end as
 * 82 hundredths.
 */
const inTwelveDigits = (amount: string) => Number(amount).toFixed(2).replace('.', '').padStart(12, '0')

/**
 * Amount, currency, reference and signature all stem from the same reply. Taking the amount from
 * the payment instead could make it differ from what the signature covers.
 */
const payUForm = (reply: Reply) =>
  formOf({
    merchantId: reply.merchant_id,
    accountId: reply.account_id,
    description: '',
    referenceCode: reply.reference_code,
    amount: reply.amount,
    transactionId: reply.transaction_id,
    ApiKey: reply.api_key,
    tax: '0',
    taxReturnBase: '0',
    currency: reply.currency,
    signature: reply.signature,
    buyerEmail: payer().email,
    responseUrl: reply.return_url,
    confirmationUrl: reply.confirmation_url,
  })

/**
 * The `hash` belongs to the values of this reply, so they are copied without rounding or
 * reformatting. `furl` is the same address that `asking` hands on as `failureUrl`.
 */
const payUIndiaForm = (reply: Reply) =>
  formOf({
    key: reply.merchant_key,
    txnid: reply.transaction_id,
    amount: reply.amount,
    productinfo: 'Topup',
    firstname: reply.first_name,
    email: reply.email,
    phone: reply.phone,
    surl: reply.success_url,
    furl: reply.failure_url,
    hash: reply.hash,
  })

/**
 * Unlike the two PayU forms, this one takes the amount and the id from the payment itself. The
 * currency is that of the driver's company, and an empty text if the company has none.
 */
const asiaHawalaForm = (reply: Reply, { amount, transaction_id }: Started) =>
  formOf({
    merchantkey: reply.merchant_key,
    currency_code: payer().currency,
    amount,
    transactionid: transaction_id,
    lc: 'en_US',
    notify_url: reply.callback_url,
  })

/** The server has no call for the bank's page: the phone signs the request for it itself. */
async function startAmbank({ amount, transaction_id }: Started): Promise<Page> {
  // Checked before anything is asked or signed, so an edition without an account fails without a
  // request.
  const account = EditionConfig.payment_gateway_credentials
  if (!account) throw new Error('The edition has no account at the bank')
  const { MERCHANT_ACC_NO, TRANSACTION_TYPE, RESPONSE_TYPE } = account
  // Asked anew for each payment and kept in no variable outside this function. `askSettings`
  // throws if it is missing, so nothing is signed without it.
  const { MERCHANT_TRANSACTION_PASSWORD } = await askMerchantSettings('MERCHANT_TRANSACTION_PASSWORD')
  // `URL` completes a relative base with the site's address and leaves an absolute one as it is.
  // This one text is signed, sent to the bank and watched for as the return address.
  const returnUrl = new URL(`${baseUrls.live}v3/ambank/ambankview`, siteAddress()).href
  // Covers the values that the query below sends under other names. A value changed in one place
  // must be changed in the other, or the signature no longer fits the request.
  const SECURE_SIGNATURE = await AwsUtils.generateSHA512Signature({
    merchant_transaction_password: MERCHANT_TRANSACTION_PASSWORD,
    amount,
    merchant_acc_no: MERCHANT_ACC_NO,
    transactionId: transaction_id,
    response_type: RESPONSE_TYPE,
    return_url: returnUrl,
    transaction_type: TRANSACTION_TYPE,
    ...TOP_UP,
  })
  if (!SECURE_SIGNATURE) throw new Error('The request is not signed')
  const query = Object.entries({
    MERCHANT_ACC_NO,
    AMOUNT: amount,
    TRANSACTION_TYPE,
    MERCHANT_TRANID: transaction_id,
    RESPONSE_TYPE,
    RETURN_URL: returnUrl,
    TXN_DESC: TOP_UP.description,
    SECURE_SIGNATURE,
  }).map(pair => pair.join('='))
  // Throws if the build sets no `AMBANK_URL`.
  const uri = gatewayAddress('AMBANK_URL', `BPG/admin/payment/PaymentWindow.jsp?${query.join('&')}`)
  // The parameters are all in the address. The POST has no body.
  return { source: { uri, method: 'POST' }, returnUrl }
}

/**
 * `Reply` holds texts only, but an order has a nested `user_info`. `askPayments` returns a
 * `Partial` of this type, so each field may be missing.
 */
type RazorPayOrder = { order_id: string; transaction_id: string; amount: number; user_info: Reply }

/** The page is written by the phone, and runs the gateway's checkout script. */
async function startRazorPay({ amount, transaction_id: ownId }: Started): Promise<Page> {
  const config = await askPayments('get v3/razorpay/config')
  const order = await askPayments<RazorPayOrder>('get v3/razorpay/order', {
    ...WALLET_TOP_UP,
    amount,
    transaction_id: ownId,
  })
  // The server may give the order an id of its own, which then replaces that of the top-up. With
  // 'a' sent and 'b' in the reply, 'b' is used from here on; without one in the reply it stays
  // 'a'.
  const { order_id, user_info, transaction_id = ownId } = order
  if (!order_id || !user_info) throw new Error('The gateway gives no order')
  // Ends in the id chosen above, so it cannot be built before the order has come.
  const returnUrl = `${config.return_url}/${transaction_id}`
  // The replacer turns plain values into texts and keeps objects, so an amount of 820 is written
  // as "820". Null and undefined become "", which keeps their keys in the result; `JSON.stringify`
  // would otherwise drop the undefined ones.
  const options = JSON.stringify(
    {
      key: config.app_key,
      amount: order.amount,
      currency: config.currency,
      name: config.company_name,
      ...WALLET_TOP_UP,
      image: config.logo_url,
      order_id,
      callback_url: returnUrl,
      prefill: { name: user_info.full_name, email: user_info.email, contact: user_info.phone_number },
      theme: { color: '#FFCC00' },
    },
    (_, value) => (value && typeof value === 'object' ? value : String(value ?? '')),
  )
  // A "</script>" would end the element, even inside a quoted text.
  const checkout = `<script>new Razorpay(${options.replaceAll('<', '\\u003c')}).open()</script>`
  // The order counts: the first script defines `Razorpay`, which the second one calls as soon as
  // it runs.
  const html = xml`<script src="${gatewayAddress('RAZORPAY_CHECKOUT_URL')}"></script>` + checkout
  // Returns the id as well, so that the confirmation asks about the order's id and not about the
  // one first sent.
  return { source: { html }, returnUrl, transaction_id }
}

/** The phone sends the sale itself, and shows the page on which the bank asks the driver to confirm. */
async function startFacSale(payment: Started<PaymentsParams['PaymentWebViewFAC3DS']>): Promise<Page> {
  const { config, expiry, transaction_id } = payment
  // Goes into the sale as the address for the response and is also the page's return address. The
  // two must be the same text, or the end of the payment is not noticed.
  const returnUrl = `${config.merchant_response_url}/${transaction_id}`
  // The expiry is turned round from month first to year first: '12/27' and '1227' both give
  // '2712'. Only the first two and the last two characters are read, so a separator does no harm.
  // The `TransactionIdentifier` is new for each sale, while `OrderIdentifier` carries the top-up's
  // id.
  const sale = {
    TransactionIdentifier: generate_uuid(),
    TotalAmount: payment.amount,
    CurrencyCode: config.currency_code,
    ThreeDSecure: true,
    Source: {
      CardPan: payment.card_number,
      CardExpiration: expiry.slice(-2) + expiry.slice(0, 2),
      CardholderName: payment.cardHolder,
    },
    OrderIdentifier: transaction_id,
    ExtendedData: { ThreeDSecure: { ChallengeWindowSize: 5 }, MerchantResponseUrl: returnUrl },
  }
  // Goes straight to the address in the gateway's configuration, not through `askPayments`, so the
  // outcome has to be checked here.
  const reply = await askService(config.sale_url, sale, {
    'PowerTranz-PowerTranzId': config.power_tranz_id,
    'PowerTranz-PowerTranzPassword': config.power_tranz_password,
    Host: config.host,
  })
  // The body is parsed only if the reply is a success. Otherwise `html` is false and the next line
  // rejects.
  const html = reply.isOk && reply.json<Reply>().RedirectData
  if (!html) throw new Error('The gateway refuses the sale')
  return { source: { html }, returnUrl }
}

/**
 * The money moves in this step already, and there is no page to show. The card data comes with the
 * route's parameters.
 */
async function chargeFiserv(payment: Started<PaymentsParams['PaymentWebViewFiserv']>): Promise<Page> {
  const { amount, transaction_id, card_number, expiry, cvv } = payment
  const charge = { amount, transaction_id, ...WALLET_TOP_UP, card_no: card_number, expiry, cvv }
  // By POST: a card number must not be part of an address.
  const reply = await askPayments('post v3/fiserv/get_url', charge).catch(failure => {
    // Only a missing answer is swallowed. A refusal by the server is thrown on and ends the
    // payment.
    if (failure instanceof NoAnswer) return undefined
    throw failure
  })
  // Without an answer the card may have been charged all the same. The confirmation will tell.
  if (reply && reply.payment_status !== 'COMPLETED') throw new Error('The charge has not gone through')
  // A page without a `source` sends the payment straight on to its confirmation.
  return {}
}

/** The gateways by the routes of their pages. */
export const pageGateways: { readonly [Route in PaymentRoute]: PageGateway<PaymentsParams[Route]> } = {
  PaymentWebViewPayGate: {
    start: asking('get v3/paygate/paygate_get_url', 'url', 'callback_url', wholeForm),
    confirm: 'post v3/paygate/paygate_get_order_info',
  },
  PaymentWebViewDragonPay: {
    start: asking('post v3/dragonpay/dragonpaygeturl', 'postback_url', 'call_back_url', {
      ...topUp,
      ...emptyPost,
    }),
    confirm: 'post v3/dragonpay/view',
    successField: 'none',
  },
  PaymentWebViewAmbank: {
    start: startAmbank,
    confirm: 'post v3/ambank/ambankconfirm',
    successField: 'none',
  },
  PaymentWebViewTouchNGo: {
    start: asking('post v3/touchngo/touchngo_get_payment_data', 'checkout_url', 'return_url'),
    confirm: 'post v3/touchngo/touchngo_get_order_info',
  },
  PaymentWebViewPesaPal: {
    start: asking('get v3/pesapal/pesapal_get_url', 'payment_url', 'return_url'),
    confirm: 'post v3/pesapal/view',
  },
  PaymentWebViewPayU: {
    start: asking('get v3/payu/payu_get_url', 'payment_url', 'return_url', { body: payUForm }),
    confirm: 'post v3/payu/view',
  },
  PaymentWebViewFlutterWave: {
    start: asking('get v3/flutter_wave/flutter_wave_get_url', 'url', 'callback_url', walletTopUp),
    confirm: 'post v3/flutter_wave/view',
    delay: 5000,
  },
  PaymentWebViewPaystack: {
    start: asking('get v3/paystack/paystack_get_url', 'url', 'callback_url'),
    confirm: 'post v3/paystack/paystack_get_order_info',
  },
  PaymentWebViewPayGatePayHost: {
    start: asking('get v3/paygate/paygate_payhost_get_url', 'url', 'callback_url', wholeForm),
    confirm: 'post v3/paygate/paygate_payhost_get_order_info',
  },
  PaymentWebViewHesabPay: {
    start: asking('get v3/hesab/hesab_get_url', 'payment_url', 'return_url', {
      ...emptyPost,
      asksPosition: true,
    }),
    confirm: 'post v3/hesab/view',
  },
  PaymentWebViewGreenPay: {
    start: asking('post v3/greenpay/get_url', 'url', 'callback_url', topUp),
    confirm: 'post v3/greenpay/view',
    successField: 'payment_sucess',
    delay: 5000,
  },
  PaymentWebViewPayPal: {
    start: asking('get v3/paypal/get_url', 'url', 'return_url', walletTopUp),
    confirm: 'post v3/paypal/view',
    delay: 5000,
  },
  PaymentWebViewTheTeller: {
    start: asking('post v3/theteller/config', 'checkout_url', 'callback_url', {
      // An empty email becomes undefined, so the gateway is not given '' as an address.
      send: () => ({ email: payer().email || undefined, ...TOP_UP }),
    }),
    confirm: 'post v3/theteller/view',
    successField: 'none',
    delay: 2000,
  },
  PaymentWebViewFAC: {
    start: asking('get v3/fac/get_url', 'payment_url', 'return_url', {
      // Replaces the amount that `asking` has put in, for example '8.2' by '000000000820'.
      send: ({ amount }) => ({ amount: inTwelveDigits(amount), ...WALLET_TOP_UP }),
    }),
    confirm: 'get v3/fac/confirm_payment',
    delay: 2000,
  },
  PaymentWebViewFlutterwaveMOMOGhana: {
    start: asking('get v3/flutter_wave/flutter_wave_momo_ghana', 'url', 'callback_url', {
      // The network was chosen before the page opened. Without `extraData` it is undefined.
      send: ({ extraData }) => ({ ...WALLET_TOP_UP, network: extraData?.selectedNetwork }),
    }),
    confirm: 'post v3/flutter_wave/view',
    delay: 5000,
  },
  PaymentWebViewPayNow: {
    start: asking('get v3/paynow/get_url', 'redirectUrl', 'returnUrl', {
      send: () => ({ ...WALLET_TOP_UP, email: payer().email }),
    }),
    confirm: 'post v3/paynow/view',
    isInSecondCurrency: true,
  },
  PaymentWebViewTeleBirr: {
    start: asking('post v3/telebirr/get_url', 'toPayUrl', 'returnUrl', {
      // This gateway wants the sum as `totalAmount`. Setting `amount` to undefined overrides the
      // one from `asking`, which would otherwise be sent too.
      send: ({ amount }) => ({
        amount: undefined,
        totalAmount: amount,
        subject: 'payment_walllet',
        receiveName: payer().full_name,
      }),
    }),
    confirm: 'post v3/telebirr/view',
    delay: 1000,
  },
  PaymentWebViewPayUIndia: {
    start: asking('get v3/payu_in/get_url', 'payment_url', 'return_url', { ...topUp, body: payUIndiaForm }),
    confirm: 'post v3/payu_in/view',
  },
  PaymentWebViewFastPay: {
    start: asking('post v3/fastpay/get_url', 'redirectUrl', 'returnUrl', walletTopUp),
    confirm: 'post v3/fastpay/view',
  },
  PaymentWebViewDPO: {
    start: asking('get v3/dpo/get_url', 'payment_url', 'return_url', walletTopUp),
    confirm: 'post v3/dpo/view',
    delay: 5000,
  },
  PaymentWebViewTiloPay: {
    start: asking('get v3/tilopay/get_url', 'url', 'return_url', walletTopUp),
    confirm: 'post v3/tilopay/view',
    delay: 5000,
  },
  PaymentWebViewRazorPay: {
    start: startRazorPay,
    confirm: 'post v3/razorpay/view',
    isInSecondCurrency: true,
    delay: 5000,
  },
  PaymentWebViewBillPlz: {
    start: asking('get v3/billplz/get_url', 'url', 'return_url', walletTopUp),
    confirm: 'post v3/billplz/view',
    isInSecondCurrency: true,
    delay: 5000,
  },
  PaymentWebViewAsiaHawala: {
    start: asking('post v3/asiahawala/get_url', 'url', 'callback_url', { ...topUp, body: asiaHawalaForm }),
    confirm: 'post v3/asiahawala/view',
    successField: 'payment_sucess',
    delay: 5000,
  },
  PaymentWebViewPayGatePayVault: {
    // Makes no call: the page's address, form and request id were fetched earlier and arrive as
    // the route's parameters.
    start: async ({ url, post_data, callback_url, pay_request_id }) => ({
      source: { uri: url, method: 'POST', body: post_data },
      returnUrl: callback_url,
      pay_request_id,
    }),
    confirm: 'post v3/paygate/paygate_payhost_get_order_info',
  },
  PaymentWebViewFAC3DS: {
    start: startFacSale,
    confirm: 'post v3/fac/view',
    delay: 12_500,
    settlesSoon: true,
  },
  PaymentWebViewFiserv: { start: chargeFiserv, confirm: 'post v3/fiserv/view', delay: 5000 },
}

/** Asks the server how a payment went. Rejects if no answer comes. */
export async function confirmPayment(
  route: PaymentRoute,
  { transaction_id, pay_request_id }: Pick<Page, 'transaction_id' | 'pay_request_id'>,
) {
  // The default applies only where the table has no field. 'none' is a value of its own and
  // becomes undefined below, so that `statusOf` looks at no number.
  const { confirm, successField = 'payment_success' } = pageGateways[route]
  // An empty object has neither `payment_done` nor a status, so `statusOf` reads it as failed.
  const reply = (await orNothing(askPayments(confirm, { transaction_id, pay_request_id }))) ?? {}
  return statusOf(reply, successField === 'none' ? undefined : successField)
}

/** Opens a gateway's page, which reports through `onPaymentDone`. If the gateway has no page, nothing happens. */
export async function apiBasedPayment(
  params: PageParams,
  gatewayId: number,
  expectForm: () => void,
): Promise<void> {
  // This gateway needs a card before there is any page, so the driver is sent to the card form
  // with the gateway's configuration instead of to a route from the table.
  if (gatewayId === codes.PAYMENT_GATEWAY_FAC_3DS) {
    const config = await askPayments<FacConfig>('get v3/fac/get_config').catch(() => undefined)
    // A failed request and a configuration without an address for the sale count alike. The
    // payment is reported as failed and no form opens.
    if (!config?.sale_url) return params.onPaymentDone?.(PAYMENT_STATUS_FAILED)
    // Called after the wait and right before the screen changes. If it throws, as the one in
    // `Visit` does once the form has closed, the driver is not pulled to the card form.
    expectForm()
    return NavigationService.navigate('AddCard', {
      ...params,
      config: config as FacConfig,
      payment_gateway_id: gatewayId,
    })
  }
  // `Object.keys` is typed as plain texts, and the cast gives the route names back.
  const routes = Object.keys(codes.gatewayPages) as (keyof typeof codes.gatewayPages)[]
  // `gatewayPages` leads from route to id, so the search runs backwards and takes the first route
  // with this id.
  const route = routes.find(name => codes.gatewayPages[name] === gatewayId)
  if (!route) return
  expectForm()
  NavigationService.push(route, params)
}
