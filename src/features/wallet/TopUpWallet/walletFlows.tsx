import { Text } from 'react-native'
import {
  PAYMENT_STATUS_FAILED,
  PAYMENT_STATUS_PENDING,
  PAYMENT_STATUS_SUCCESS,
  type PaymentStatus,
} from '#/config/codes/Constants'
import * as codes from '#/config/codes/paymentCodes'
import { Colors } from '#/config/look/Colors'
import { keepAsker } from '#/core/navigation/asker'
import type { PageParams } from '#/core/navigation/params/payments'
import { store } from '#/core/store/store'
import { cardGateways } from '#/features/payments/cardGateways'
import { directGateways } from '#/features/payments/directGateways'
import { noteRead, takePayoutStep } from '#/features/payments/keptPayments'
import { nativePayment } from '#/features/payments/nativeGateways'
import { addMoneyAPI, booked, CASH_WALLET, withdrawMoneyAPI } from '#/features/payments/PaymentEntry'
import { apiBasedPayment } from '#/features/payments/pageGateways'
import { payer, wait } from '#/features/payments/paymentService'
import {
  type PaymentForm,
  type PaymentResult,
  pay,
  payUnlessPaid,
  type Step,
} from '#/features/payments/runningPayments'
import { WalletApi } from '#/net/clients/WalletApi'
import { answerOf } from '#/net/request/answerOf'
import { formatAmount, hundredths } from '#/rules/amounts'
import { Strings } from '#/strings/Strings'
import { confirm } from '#/ui/dialogs/confirm'
import { showErrorToast, showToast } from '#/ui/dialogs/toasts'
import { textStyle } from '#/ui/textStyle'
import type { PaymentOptions } from './usePaymentOptions'

/** The values of the form when DONE is pressed, and what a flow can do with the form's screen. */
export type Form = PaymentForm & {
  amount: string
  walletBalance: number
  cashBalance: number
  options: PaymentOptions
  /** Blocks the screen while `step` runs. If it rejects, the payment is reported as failed. */
  run(step: () => Promise<unknown>): void
  report(status: PaymentStatus, details?: Partial<PaymentResult>): void
  close(): void
}

const fill = (text: string, amount: number | string) => Strings.formatString(text, formatAmount(amount))

const config = () => store.getState().session.company_config

const hasCharges = () => config()?.trip_config.other_charges_enabled === 'Y'

/** The company has accepted the request, but no money has moved yet, so the result is "pending". */
const asRequest = (status: PaymentStatus) =>
  status === PAYMENT_STATUS_SUCCESS ? PAYMENT_STATUS_PENDING : status

const { TopUpCash, TopUpCredit, Withdraw } = codes.WalletPaymentType

/** Makes a payment that needs no gateway page, and shows the result. */
const payAndReport = (form: Form, charge: Parameters<typeof pay>[0], step: Step) =>
  form.run(async () => {
    const result = await pay(charge, step, form)
    if (result) form.report(result.paymentStatus, result)
  })

/**
 * Loads the charges and passes them on in hundredths. If they cannot be loaded, nothing more happens; the next press of
 * DONE tries again.
 */
function withCharges({ run, amount }: Form, type: '4' | '6', then: (charges: number) => void): void {
  run(async () => {
    const answer = answerOf<{ transaction_charges_amount: number }>((...callbacks) =>
      WalletApi.getTransactionCharges(type, amount, ...callbacks),
    ).catch(failure => {
      // Without a connection there is no failure text, and the driver has already been told.
      if (failure) showErrorToast(Strings.charges_not_read)
    })
    const charges = await keepAsker(answer)
    if (charges) then(hundredths(charges.transaction_charges_amount))
  })
}

const chargesLine = (charges: number) =>
  charges !== 0 && (
    <Text style={{ ...textStyle('regular', 16, Colors.RedColor700), marginTop: 8 }}>
      {fill(Strings.transaction_charges_message, charges / 100)}
    </Text>
  )

function addMoney(form: Form) {
  const { amount, options, run, report, close } = form
  const least = config()?.wallet_config.min_topup_amount || 1
  if (hundredths(amount) < hundredths(least)) return showToast(fill(Strings.ValidationAddValidAmount, least))
  const option = options.checkChosen()
  if (!option) return
  const { id, type, cvv, cvvValue, paymentToken, extraData } = option
  if (cvv && cvvValue.length < 3) return showToast('Please enter valid cvv')
  const page: PageParams = {
    title: Strings.paymentsHeaderTitle,
    amount,
    onPaymentDone: (status, transaction_id) => (status ? report(status, { transaction_id }) : close()),
    extraData,
  }
  if (type === codes.PAYMENT_GATEWAY_TYPE_WEB_VIEW_BASED)
    return run(async () => {
      const openPage = () => apiBasedPayment(page, id, form.expectForm).then(() => undefined)
      const last = await payUnlessPaid(TopUpCash, openPage, form)
      if (last) report(last.paymentStatus, last)
    })
  const isCash = type === codes.PAYMENT_CASH
  const isNative = type === codes.PAYMENT_GATEWAY_TYPE_NATIVE
  const direct = type === codes.PAYMENT_GATEWAY_TYPE_OTHER ? directGateways[id] : undefined
  const charge = {
    type: TopUpCash,
    amount: Number(amount),
    isCash,
    timeLimit: direct?.timeLimit,
    isPaidThere: isNative || direct?.isPaidThere,
    gateway: direct?.confirm && id,
  }
  payAndReport(form, charge, ({ transaction_id, knownEntries }, visit) => {
    if (isCash) return addMoneyAPI(Number(amount)).then(asRequest)
    if (isNative) return nativePayment(Number(amount), id, visit)
    if (direct) return direct.pay(amount, transaction_id, visit)
    return cardGateways[id]?.pay?.({ ...page, paymentToken, cvvValue, knownEntries }, visit)
  })
}

function topUp(form: Form) {
  const { amount, options } = form
  if (!hasCharges() || !options.chosen || options.chosen.id === codes.PAYMENT_CASH) return addMoney(form)
  withCharges(form, '4', charges =>
    confirm({
      title: Strings.Topup,
      message: fill(Strings.topup_confimation_message, amount),
      extraView: chargesLine(charges),
      yes: charges ? fill(Strings.pay_payment, (hundredths(amount) + charges) / 100) : undefined,
      // The server adds the charges itself.
      onYes: () => addMoney(form),
    }),
  )
}

function withdrawBySafaricom(form: Form) {
  const { amount } = form
  const payOut = (debit: number | string, payout: number | string) => {
    const gateway = codes.PAYMENT_GATEWAY_SAFARICOM
    const takeFromWallet: Step = async payment => {
      await withdrawMoneyAPI(debit, payment.transaction_id)
      takePayoutStep(payment, 'debit', 'due')
      return 'unsettled' as const
    }
    payAndReport(
      form,
      { type: Withdraw, amount: debit, payout, payoutStep: 'debit', gateway },
      takeFromWallet,
    )
  }
  if (!hasCharges()) return payOut(amount, amount)
  withCharges(form, '6', charges => {
    const net = (hundredths(amount) - charges) / 100
    if (net <= 0) return showErrorToast(Strings.emptyAmount)
    confirm({
      title: Strings.withdraw,
      message: fill(Strings.withdraw_confirmation_message, amount),
      extraView: chargesLine(charges),
      yes: charges ? fill(Strings.withdraw_payment, net) : undefined,
      onYes: () => (charges ? payOut(Number(amount), net) : payOut(amount, amount)),
    })
  })
}

function withdraw(form: Form) {
  const { amount, walletBalance, options } = form
  const least = config()?.wallet_config.min_withdraw_amount || 10
  if (hundredths(amount) < hundredths(least))
    return showErrorToast(fill(Strings.ValidationMnimumWithdrawAmount, least))
  if (hundredths(amount) > hundredths(walletBalance)) return showErrorToast(Strings.ValidationWithdrawAmount)
  if (options.chosen?.id === codes.PAYMENT_GATEWAY_SAFARICOM) return withdrawBySafaricom(form)
  if (options.chosen?.type !== codes.PAYMENT_CASH)
    return showErrorToast(options.chosen ? Strings.no_payout_this_way : Strings.ValidationSelectCard)
  payAndReport(form, { type: Withdraw, amount: Number(amount), isCash: true }, ({ transaction_id }) =>
    withdrawMoneyAPI(Number(amount), transaction_id).then(asRequest),
  )
}

function transferWalletAPI(form: Form) {
  const { amount, cashBalance, run, report, isOpen, close } = form
  const left = hundredths(cashBalance) - hundredths(amount)
  if (left < 0) return showErrorToast(Strings.enoughBalance)
  if (left < hundredths(1)) return showToast(fill(Strings.miniBalanceTransferToCredit, 1))
  const transfer = { driver_id: payer().id, wallet_id: CASH_WALLET, value: amount }
  run(async () => {
    let isMade = false
    const makeTransfer: Step = () => {
      isMade = true
      return booked((...callbacks) => WalletApi.walletTransferToCredit(transfer, ...callbacks))
    }
    const result = await pay({ type: TopUpCredit, amount: Number(amount) }, makeTransfer, form)
    if (!result) return
    const hasFailed = result.paymentStatus === PAYMENT_STATUS_FAILED
    if (isMade && !hasFailed) await wait(2000)
    // The result is reported if it was that of an earlier transfer, which the balances would not tell the driver, or if
    // the form has closed, because then he does not see them.
    if (!isMade || !isOpen()) return report(result.paymentStatus, result)
    // Otherwise a transfer has no result sheet: a toast tells the driver of a failure, and the two balances show a
    // success.
    noteRead(result)
    if (!hasFailed) close()
  })
}

/** What DONE does for each kind of payment. If a check fails, a toast says why and the form stays as it is. */
export const walletFlows: Partial<Record<codes.WalletPaymentType, (form: Form) => void>> = {
  [TopUpCash]: topUp,
  [TopUpCredit]: transferWalletAPI,
  [Withdraw]: withdraw,
}
