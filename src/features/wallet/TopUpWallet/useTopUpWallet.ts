import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { PAYMENT_STATUS_FAILED } from '#/config/codes/Constants'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { noteResultTold } from '#/features/payments/runningPayments'
import { noteBookingTold } from '#/features/wallet/bookings'
import { type PaymentResult, showPaymentResult } from '#/features/wallet/PaymentResultSheet'
import { usePaymentOptions } from './usePaymentOptions'
import { type Form, walletFlows } from './walletFlows'

export type TopUpRoute = { key: string; params: RouteParams['TopUpWallet'] }

/** Digits, and at most two of them behind a point. */
const AMOUNT = /^(\d+(\.\d{0,2})?)?$/

export function useTopUpWallet({ key, params: { type, onDone, ...balances } }: TopUpRoute) {
  const [text, setText] = useState('')
  const [isWaiting, setIsWaiting] = useState(false)
  const [result, setResult] = useState<PaymentResult>()
  const options = usePaymentOptions(type)
  const isRunning = useRef(false)
  const isTold = useRef(false)
  const close = () => NavigationService.close({ key })

  const tell = useEffectEvent((item: PaymentResult) => {
    if (isTold.current) return
    isTold.current = true
    noteResultTold(item.paymentStatus)
    noteBookingTold()
    // Whoever takes the sheet away, the filled form must not stay and invite a second payment.
    showPaymentResult(item, () => {
      close()
      onDone?.(item.paymentStatus)
    })
  })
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
    report: (paymentStatus, details) =>
      setResult(first => first ?? { type, paymentStatus, amount: Number(text), ...details }),
    async run(step) {
      if (isRunning.current || result) return
      isRunning.current = true
      setIsWaiting(true)
      await step().catch(() => form.report(PAYMENT_STATUS_FAILED))
      isRunning.current = false
      setIsWaiting(false)
    },
  }

  return {
    text,
    options,
    isWaiting,
    close,
    onTextChanged: (typed: string) => AMOUNT.test(typed) && setText(typed),
    addMoneyClicked: () => Number(text) > 0 && walletFlows[type]?.(form),
  }
}
