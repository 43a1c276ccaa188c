import type { Id } from '#/base/ids'
import { PAYMENT_STATUS_SUCCESS, type PaymentStatus } from '#/config/codes/Constants'
import { PAYMENT_CASH } from '#/config/codes/paymentCodes'
import { screenInFront } from '#/core/navigation/asker'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { PaymentsParams, WayBack } from '#/core/navigation/params/payments'
import { type SessionRecord, store } from '#/core/store/store'
import { WalletApi } from '#/net/clients/WalletApi'
import { answerOf } from '#/net/request/answerOf'
import { serverTime } from '#/platform/phoneClock'
import { payer } from './paymentService'

export const CASH_WALLET = 1

export const getTopUpTransactionId = ({ user, company }: SessionRecord = store.getState().session): string =>
  `d_${user?.id}_${company?.company_id}_${serverTime()}`

/**
 * Turns a call to the wallet into a payment's result: a success, or a rejection. The call itself tells the driver of a
 * failure.
 */
export const booked = (...[ask]: Parameters<typeof answerOf>): Promise<PaymentStatus> =>
  answerOf(ask).then(() => PAYMENT_STATUS_SUCCESS)

/** Announces a top-up to the wallet before it is paid. Without `transactionId` it is a request to top up in cash. */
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

/** For steps before the payment itself: if one of them fails, for whatever reason, no money has moved. */
export const beforePaying = <Result>(preparation: Promise<Result>): Promise<Result> =>
  preparation.catch(cause => {
    throw new Error('The payment has not begun', { cause })
  })

/**
 * Announces a new top-up and gives its id. Rejects if that fails: no money may be taken for a top-up that the wallet
 * does not know.
 */
export async function recordTopUp(
  amount: number | string,
  walletId?: Id,
  id = getTopUpTransactionId(),
): Promise<string> {
  await beforePaying(addMoneyAPI(amount, id, walletId))
  return id
}

/**
 * The form in which the driver pays, or types a card. It is open as long as it is on screen, or beneath a request. Once
 * it has closed, no payment may begin and no gateway's page may open, because the driver is at work by then, or at
 * another payment.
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

/** Shows a gateway's page over the form. Resolves when the driver is back from it. */
export const visitPage = (
  ...[route, params]:
    | ['GatewayPage', PaymentsParams['GatewayPage']]
    | ['PaystackRecurringWebViewCardVerification', { url: string }]
) => new Promise<WayBack>(onBack => NavigationService.push(route, { ...params, onBack }))
