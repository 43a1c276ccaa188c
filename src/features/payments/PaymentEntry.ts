import type { Id } from '#/base/ids'
import { PAYMENT_STATUS_SUCCESS, type PaymentStatus } from '#/config/codes/Constants'
import { PAYMENT_CASH } from '#/config/codes/paymentCodes'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { PaymentsParams, WayBack } from '#/core/navigation/params/payments'
import { type SessionRecord, store } from '#/core/store/store'
import { WalletApi } from '#/net/clients/WalletApi'
import { answerOf } from '#/net/request/answerOf'
import { serverTime } from '#/platform/phoneClock'
import { screenInFront } from '#/ui/dialogs/createLayer'
import { payer } from './paymentService'

export const CASH_WALLET = 1

export const getTopUpTransactionId = ({ user, company }: SessionRecord = store.getState().session): string =>
  `d_${user?.id}_${company?.company_id}_${serverTime()}`

/** Asks the wallet to book money. Its client tells the driver of a failure. */
export const booked = (...[ask]: Parameters<typeof answerOf>): Promise<PaymentStatus> =>
  answerOf(ask).then(() => PAYMENT_STATUS_SUCCESS)

/** Tells the wallet of a top-up that is to be paid; without an id, of a request for one in cash. */
export function addMoneyAPI(value: number | string, transactionId?: string, walletId?: Id) {
  const topUp = {
    driver_id: String(payer().id),
    wallet_id: walletId || CASH_WALLET,
    value,
    payment_mode: PAYMENT_CASH,
    transaction_id: transactionId || undefined,
  }
  return booked((...callbacks) => WalletApi.walletAddBalanceAPI(topUp, ...callbacks))
}

export function withdrawMoneyAPI(amount: number | string, transaction_id: string) {
  const withdrawal = { driver_id: String(payer().id), wallet_id: CASH_WALLET, amount, transaction_id }
  return booked((...callbacks) => WalletApi.walletWithdrawBalanceAPI(withdrawal, ...callbacks))
}

/** For what comes before the payment itself: however that fails, no money has moved. */
export const beforePaying = <Result>(preparation: Promise<Result>): Promise<Result> =>
  preparation.catch(cause => {
    throw new Error('The payment has not begun', { cause })
  })

/** Gives the id of a new top-up, or rejects: no money may be taken for one that the wallet does not know. */
export async function recordTopUp(
  amount: number | string,
  walletId?: Id,
  id = getTopUpTransactionId(),
): Promise<string> {
  await beforePaying(addMoneyAPI(amount, id, walletId))
  return id
}

/**
 * The form in which the driver pays, or types a card. It is open while it is before him, if only beneath a request. Later no
 * payment may begin, and no page of a gateway come before a driver who is at work, or at another payment.
 */
export function formAt(key: string) {
  const isOpen = () => screenInFront() === key
  return {
    isOpen,
    expectForm(): void {
      if (!isOpen()) throw new Error('The form of the payment is closed')
    },
  }
}

export type OpenForm = ReturnType<typeof formAt>

/** Shows a gateway's page over the form, until the driver is back from it. */
export const visitPage = (
  ...[route, params]:
    | ['GatewayPage', PaymentsParams['GatewayPage']]
    | ['PaystackRecurringWebViewCardVerification', { url: string }]
) => new Promise<WayBack>(onBack => NavigationService.push(route, { ...params, onBack }))
