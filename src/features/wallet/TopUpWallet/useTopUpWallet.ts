import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { PAYMENT_STATUS_FAILED } from '#/config/codes/Constants'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { RouteParams } from '#/core/navigation/RouteParams'
import type { PaymentResult } from '#/features/payments/runningPayments'
import { showPaymentResult } from '#/features/wallet/PaymentResultSheet'
import { usePaymentNews } from '#/features/wallet/usePaymentNews'
import { usePaymentOptions } from './usePaymentOptions'
import { type Form, walletFlows } from './walletFlows'

export type TopUpRoute = { key: string; params: RouteParams['TopUpWallet'] }

/** Digits, and at most two of them behind a point. */
const AMOUNT = /^(\d+(\.\d{0,2})?)?$/

export function useTopUpWallet({ key, params: { type, onDone, ...balances } }: TopUpRoute) {
  const [text, setText] = useState('')
  const [isWaiting, setIsWaiting] = useState(false)
  const [awaited, setAwaited] = useState<PaymentResult>()
  const [result, setResult] = useState<PaymentResult>()
  const options = usePaymentOptions(type)
  const isBusy = useRef(false)
  const isReported = useRef(false)
  const close = () => NavigationService.close({ key })
  usePaymentNews({ isBusy })

  // Not before the form is drawn again: one that has closed meanwhile leaves the result to the wallet.
  const tell = useEffectEvent((item: PaymentResult) =>
    // Whoever takes the sheet away, the filled form must not stay and invite a second payment.
    showPaymentResult(item, {
      onClosed() {
        close()
        onDone?.(item.paymentStatus)
      },
    }),
  )
  useEffect(() => {
    if (result) tell(result)
  }, [result])

  const form: Form = {
    // Gateways get the amount as text, and "12." is no number to them.
    amount: text.replace(/\.$/, ''),
    walletBalance: Number(balances.walletBalance ?? 0),
    cashBalance: Number(balances.cashBalance ?? 0),
    options,
    close,
    report(paymentStatus, details) {
      if (isReported.current) return
      isReported.current = isBusy.current = true
      setResult({ type, paymentStatus, amount: Number(text), ...details })
    },
    waitFor: setAwaited,
    async run(step) {
      if (isBusy.current) return
      isBusy.current = true
      setIsWaiting(true)
      await step().catch(() => form.report(PAYMENT_STATUS_FAILED))
      isBusy.current = isReported.current
      setIsWaiting(false)
      setAwaited(undefined)
    },
  }

  return {
    text,
    options,
    isWaiting,
    awaited,
    close,
    onTextChanged: (typed: string) => AMOUNT.test(typed) && setText(typed),
    addMoneyClicked: () => Number(text) > 0 && walletFlows[type]?.(form),
  }
}
