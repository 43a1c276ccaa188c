import { useEffect, useEffectEvent, useMemo, useRef, useState } from 'react'
import { isSameId } from '#/base/ids'
import { PAYMENT_STATUS_FAILED, PAYMENT_STATUS_PENDING } from '#/config/codes/Constants'
import { WalletPaymentType } from '#/config/codes/paymentCodes'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { RouteParams } from '#/core/navigation/RouteParams'
import type { RunningPayment } from '#/core/store/SessionRecord'
import { keepPayment, ownPayments } from '#/features/payments/keptPayments'
import { formAt, getTopUpTransactionId } from '#/features/payments/PaymentEntry'
import { payer } from '#/features/payments/paymentService'
import type { PaymentResult } from '#/features/payments/runningPayments'
import { sendPaymentNotice, showPaymentResult } from '#/features/wallet/PaymentResultSheet'
import { usePaymentNews } from '#/features/wallet/usePaymentNews'
import { WalletApi } from '#/net/clients/WalletApi'
import { formatAmount } from '#/rules/amounts'
import { Strings } from '#/strings/Strings'
import { confirm } from '#/ui/dialogs/confirm'
import { type Load, useLoaded } from '#/ui/screen/useLoaded'
import { usePaymentOptions } from './usePaymentOptions'
import { type Form, walletFlows } from './walletFlows'

/** The title of the form for each kind of payment. */
export const TITLES = {
  [WalletPaymentType.TopUpCash]: 'Topup',
  [WalletPaymentType.TopUpCredit]: 'transferCredit',
  [WalletPaymentType.Transfer]: 'transfer',
  [WalletPaymentType.Withdraw]: 'withdraw',
} as const

export type TopUpRoute = { key: string; params: RouteParams['TopUpWallet'] }

type Balances = { walletBalance: number; cashBalance: number }

/**
 * The balance of the wallet that the form is for, and of the cash wallet, from which money moves to the credit wallet.
 */
const balancesFor =
  (type: WalletPaymentType): Load<Balances> =>
  (onSuccess, onError) =>
    WalletApi.getDriverWalletAPI(
      payer().id,
      reply => {
        const { wallet_balance, nonrefundable_balance } = reply?.wallet ?? {}
        const cashBalance = Number(wallet_balance ?? 0)
        const creditBalance = Number(nonrefundable_balance ?? 0)
        const isToCredit = type === WalletPaymentType.TopUpCredit
        onSuccess({ cashBalance, walletBalance: isToCredit ? creditBalance : cashBalance })
      },
      onError,
    )

/** Digits, with at most two decimals. */
const AMOUNT = /^(\d+(\.\d{0,2})?)?$/

export function useTopUpWallet({ key, params: { type, onDone } }: TopUpRoute) {
  const [text, setText] = useState('')
  const [isWaiting, setIsWaiting] = useState(false)
  const [isUnderWay, setIsUnderWay] = useState(false)
  const [result, setResult] = useState<PaymentResult>()
  const options = usePaymentOptions(type)
  const balances = useLoaded(useMemo(() => balancesFor(type), [type]))
  const isBusy = useRef(false)
  const isReported = useRef(false)
  const hasBegun = useRef(false)
  /** Set if the driver has left the form himself. He knows then where to look for the result. */
  const hasLeft = useRef(false)
  const [driver] = useState(() => payer().id)
  usePaymentNews({ isBusy })

  function close(): void {
    hasLeft.current = true
    NavigationService.close({ key })
  }

  /** Whether the form has closed because the driver accepted a job, which closes all screens. */
  const isClosedByJob = () =>
    !hasLeft.current && isSameId(payer().id, driver) && !NavigationService.isOpen({ key })

  function sendResult(item: PaymentResult): void {
    // A result that is still open would only worry the driver at work.
    if (item.paymentStatus === PAYMENT_STATUS_PENDING && !item.isCash) return
    const { transaction_id = getTopUpTransactionId(), amount, paymentStatus: result } = item
    // A payment that never began is not in the wallet. It is kept here, because the driver may miss the notification.
    if (!item.transaction_id) keepPayment({ transaction_id, type, amount, place: 'over', result })
    sendPaymentNotice(Strings[TITLES[type]], item)
  }

  // Shown in an effect, after the form is drawn again: if the form has closed meanwhile, the wallet shows the result
  // instead.
  const tell = useEffectEvent((item: PaymentResult) =>
    // Whatever closes the sheet, the filled form must not stay: the driver might pay a second time.
    showPaymentResult(item, {
      onClosed() {
        if (isClosedByJob()) sendResult(item)
        close()
        onDone?.(item.paymentStatus)
      },
    }),
  )
  useEffect(() => {
    if (result) tell(result)
  }, [result])

  const form: Form = {
    // Gateways get the amount as text, and do not accept "12." as a number.
    amount: text.replace(/\.$/, ''),
    ...(balances.data ?? { walletBalance: 0, cashBalance: 0 }),
    options,
    ...formAt(key),
    close,
    begin() {
      hasBegun.current = true
      setIsUnderWay(true)
    },
    report(paymentStatus, details) {
      if (isReported.current) return
      isReported.current = isBusy.current = true
      const item = { type, paymentStatus, amount: Number(text), ...details }
      if (isClosedByJob()) sendResult(item)
      else setResult(item)
    },
    askForAnother(last) {
      setIsWaiting(false)
      return new Promise(resolve => {
        confirm({
          screen: key,
          title: Strings.still_on_its_way,
          message: Strings.formatString(
            Strings.still_on_its_way_msg,
            Strings[TITLES[last.type]],
            formatAmount(last.amount),
          ),
          yes: Strings.go_on,
          no: Strings.btnOkay,
          favoursNo: true,
          onYes() {
            setIsWaiting(true)
            resolve(true)
          },
          // The wallet later shows the driver how the payment went.
          onNo() {
            close()
            resolve(false)
          },
        })
      })
    },
    async run(step) {
      if (isBusy.current) return
      isBusy.current = true
      hasBegun.current = false
      setIsUnderWay(false)
      setIsWaiting(true)
      await step().catch(() => form.report(PAYMENT_STATUS_FAILED))
      isBusy.current = isReported.current
      setIsWaiting(false)
    },
  }

  const endForm = useEffectEvent(() => {
    // A payment at a gateway from which the driver has not come back does not count here: he may not have paid at all.
    const isUnheard = ({ place, knows, ...payment }: RunningPayment) =>
      payment.type === type && knows === 'nothing' && (place === 'form' || place === 'back')
    // A payment that has not begun when its form closes never begins.
    if (isBusy.current && !hasBegun.current) form.report(PAYMENT_STATUS_FAILED)
    // The phone may end the application before there is a result, so the driver hears already now that the payment is
    // on its way.
    else if (!isReported.current && isClosedByJob() && ownPayments().some(isUnheard))
      sendPaymentNotice(Strings[TITLES[type]])
  })
  useEffect(() => () => endForm(), [])

  /** The driver can only take out money that he has, and the balance is not known yet. */
  const isUnsure = type !== WalletPaymentType.TopUpCash && !balances.data

  return {
    text,
    options,
    isWaiting,
    isUnderWay,
    close,
    onTextChanged: (typed: string) => AMOUNT.test(typed) && setText(typed),
    ...balances.data,
    isUnsure,
    /** Loads a balance again that is needed and could not be loaded. */
    retryBalance: isUnsure && balances.status === 'failed' ? balances.reload : undefined,
    addMoneyClicked: () => Number(text) > 0 && walletFlows[type]?.(form),
  }
}
