import { RunSettings } from '#/base/BuildSettings'
import { PAYMENT_STATUS_FAILED, type PaymentStatus } from '#/config/codes/Constants'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { PageParams, PaymentsParams, WayBack } from '#/core/navigation/params/payments'
import type { RunningPayment } from '#/core/store/SessionRecord'
import { store } from '#/core/store/store'
import { formOf, isAt } from '#/features/payments/addresses'
import { keepPayment, noteBack, ownPayment } from '#/features/payments/keptPayments'
import { recordTopUp } from '#/features/payments/PaymentEntry'
import {
  type Page,
  type PageGateway,
  type PaymentRoute,
  pageGateways,
} from '#/features/payments/pageGateways'
import { askPayments, gatewayAddress, messageOf, wait } from '#/features/payments/paymentService'
import { awaitResult } from '#/features/payments/runningPayments'
import { readKnownEntries } from '#/features/payments/walletEntries'
import { ConfigurationService } from '#/net/clients/ConfigurationService'
import { answerOf } from '#/net/request/answerOf'
import { serverTime } from '#/platform/phoneClock'
import { formateAmountByExchageRate } from '#/rules/amounts'
import { Strings } from '#/strings/Strings'
import { showErrorToast } from '#/ui/dialogs/toasts'

/**
 * The amount in the company's second currency, if it has one. If the phone knows none, the server is asked once more,
 * because it may have refused to tell before. Rejects if it refuses again or does not answer.
 */
async function inSecondCurrency(amount: string): Promise<string> {
  if (!store.getState().session.secondary_company_currency)
    await answerOf<void>(ConfigurationService.getCompanyCurrency)
  return String(formateAmountByExchageRate(amount))
}

export type PageRoute = {
  [Name in keyof PaymentsParams]: { key: string; name: Name; params: PaymentsParams[Name] }
}[keyof PaymentsParams]

/** What a flow can do with its screen. */
export type PageScreen = {
  isOpen(): boolean
  /** Ends the page and calls `end`. Only the first call counts, and none counts after the screen has closed. */
  finish(end: () => void): void
}

/** What one kind of page does from opening to closing. */
export type PageFlow = {
  title: string
  /** The question that the driver is asked before he leaves the page. */
  question: { title: string; message: string; no: string }
  /** Opens the gateway's page. Returns nothing if there is no page to show and the screen has already been finished. */
  open(): Promise<Page | undefined>
  /** Called when the page has reached its return address or its failure address. */
  returned(url: string): Promise<void>
  /**
   * Called when the driver leaves. `isBlind`: he may have finished at the gateway without the application seeing it.
   * `hasFinished`: he says himself that he has.
   */
  leave(isBlind: boolean, hasFinished?: boolean): Promise<void>
  /** Called when the driver does not want to wait for the result. */
  goOn?(): void
  /** Called when the screen has closed for good, for whatever reason. */
  closed?(): void
}

const GO_BACK = 'Are you sure you want to go back?'

/**
 * In milliseconds. A gateway may need some time to tell the platform of a payment. A driver who leaves waits no longer
 * than this for it.
 */
const LONGEST_DELAY = 2000

function paymentFlow(
  { key, name, params }: Extract<PageRoute, { name: PaymentRoute }>,
  screen: PageScreen,
): PageFlow {
  const gateway = pageGateways[name] as PageGateway
  let page: Page = {}
  let payment: RunningPayment | undefined
  let isTold = false

  function tell(status?: PaymentStatus) {
    isTold = true
    const id = payment?.transaction_id
    if ('paymentDone' in params) return params.paymentDone(status, key, id)
    NavigationService.close({ key })
    params.onPaymentDone?.(status, id)
  }

  const finish = (status?: PaymentStatus) => screen.finish(() => tell(status))

  /** The driver is back from the gateway. After `delay` milliseconds he is shown what is known of the payment. */
  async function end(way: WayBack, delay = 0): Promise<void> {
    if (!payment) return finish(PAYMENT_STATUS_FAILED)
    const isLedBack = way === 'returned'
    noteBack(payment, isLedBack)
    if (delay) await wait(delay)
    if (!screen.isOpen()) return
    const result = await awaitResult(payment, {
      isBrokenOff: way === 'broken off',
      until: isLedBack ? undefined : serverTime(),
    })
    if (result) finish(result.paymentStatus)
  }

  const confirm = () => end('returned', gateway.delay)

  return {
    title: params.title ?? '',
    question: { title: Strings.CancelPayment, message: Strings.CancelPaymentMsg, no: Strings.btnCANCEL },
    async open() {
      try {
        const { amount, walletId } = params as PageParams
        const charged = gateway.isInSecondCurrency ? await inSecondCurrency(amount) : amount
        const knownEntries = 'knownEntries' in params ? params.knownEntries : await readKnownEntries()
        const recorded =
          'transaction_id' in params ? params.transaction_id : await recordTopUp(amount, walletId)
        if (!screen.isOpen()) return undefined
        page = await gateway.start({ ...params, amount: charged, transaction_id: recorded })
        if (page.source && !screen.isOpen()) return undefined
        const { transaction_id = recorded, pay_request_id } = page
        payment = keepPayment({ route: name, amount, transaction_id, pay_request_id, knownEntries })
        if (page.source) return page
        await confirm()
      } catch {
        finish(PAYMENT_STATUS_FAILED)
      }
      return undefined
    },
    returned: async url => (isAt(url, page.returnUrl) ? confirm() : finish(PAYMENT_STATUS_FAILED)),
    leave(isBlind, hasFinished) {
      if (hasFinished) return confirm()
      return isBlind ? end('unseen', Math.min(gateway.delay ?? 0, LONGEST_DELAY)) : end('broken off')
    },
    goOn: finish,
    async closed() {
      if (isTold) return
      // The page has closed for a job that the driver accepted. He may have paid before that.
      if (!payment) return tell(PAYMENT_STATUS_FAILED)
      if (ownPayment(payment.transaction_id)?.place === 'gateway') noteBack(payment, false)
      const result = await awaitResult(payment)
      if (result) tell(result.paymentStatus)
    },
  }
}

/** Closes the page, then calls back to the screen that opened it. */
const closer = (key: string, screen: PageScreen) => (then?: () => void) =>
  screen.finish(() => {
    NavigationService.close({ key })
    then?.()
  })

function senangPayFlow(
  { key, params }: Extract<PageRoute, { name: 'PaymentWebViewSenangpay' }>,
  screen: PageScreen,
): PageFlow {
  const close = closer(key, screen)
  return {
    title: params.title ?? Strings.AddCard,
    question: { title: 'Cancel', message: GO_BACK, no: 'Cancel' },
    async open() {
      try {
        const timestamp = Math.round(serverTime() / 1000)
        const { order_id, name, email, phone, hash, return_url } = await askPayments(
          'get v3/sangapay/get_payment_data',
          { timestamp },
        )
        const uri = gatewayAddress('SENANGPAY_URL', `tokenization/${RunSettings.SENANGPAY_MERCHANT_ID}`)
        const body = formOf({ order_id, name, email, phone, hash, return_url })
        return { source: { uri, method: 'POST', body }, returnUrl: return_url }
      } catch (failure) {
        close(() => showErrorToast(messageOf(failure)))
        return undefined
      }
    },
    async returned(url) {
      const answer = new URL(url).searchParams
      close(
        Number(answer.get('status_id')) === 1
          ? params.onPaymentDone
          : () => showErrorToast(answer.get('msg')),
      )
    },
    // The screen that opened this page only loads its list of cards again, and sees there whether one was added.
    leave: async (isBlind, hasFinished) => close(isBlind || hasFinished ? params.onPaymentDone : undefined),
  }
}

function visitFlow(
  { key, params }: Exclude<PageRoute, { name: PaymentRoute | 'PaymentWebViewSenangpay' }>,
  screen: PageScreen,
): PageFlow {
  const close = closer(key, screen)
  const title = params.title ?? Strings.AddCard
  const end = (way: WayBack) => close(() => params.onBack?.(way))
  const paystackClose = () =>
    RunSettings.PAYSTACK_CHECKOUT_URL && gatewayAddress('PAYSTACK_CHECKOUT_URL', 'close')
  return {
    title,
    question: { title, message: GO_BACK, no: Strings.btnCANCEL },
    open: async () => ({
      source: { uri: params.url },
      returnUrl: 'returnUrl' in params ? params.returnUrl : paystackClose(),
    }),
    returned: async () => end('returned'),
    leave: async (isBlind, hasFinished) => end(hasFinished ? 'finished' : isBlind ? 'unseen' : 'broken off'),
    // The caller waits for a single answer. It has got one already, unless a job has closed the page.
    closed: () => params.onBack?.('broken off'),
  }
}

export function flowOf(route: PageRoute, screen: PageScreen): PageFlow {
  switch (route.name) {
    case 'PaymentWebViewSenangpay':
      return senangPayFlow(route, screen)
    case 'PaystackRecurringWebViewCardVerification':
    case 'GatewayPage':
      return visitFlow(route, screen)
    default:
      return paymentFlow(route, screen)
  }
}
