import { useFocusEffect } from '@react-navigation/native'
import { type RefObject, useCallback } from 'react'
import { followPayments } from '#/features/payments/runningPayments'
import { useLatest } from '#/ui/useLatest'
import { showPaymentResult } from './PaymentResultSheet'

type Options = {
  /** Set while the screen is about to show a result itself. No other result may cover that one. */
  isBusy?: RefObject<boolean>
  onNews?: () => void
}

/** While the screen is in front, tells the driver how his earlier payments went, as soon as the server knows it. */
export function usePaymentNews({ isBusy, onNews }: Options): void {
  const hear = useLatest(onNews)
  useFocusEffect(
    useCallback(() => {
      let takeBack = () => {}
      const stopFollowing = followPayments(
        news =>
          new Promise(onClosed => {
            if (isBusy?.current) return onClosed()
            takeBack = showPaymentResult(news, { comesByItself: true, onClosed })
            hear()
          }),
      )
      return () => {
        stopFollowing()
        // A result that the driver has not read yet is shown again later.
        takeBack()
      }
    }, [isBusy, hear]),
  )
}
