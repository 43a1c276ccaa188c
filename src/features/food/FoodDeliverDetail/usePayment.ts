import { useState } from 'react'
import { TRIP_TYPE_FOOD_DELIVERY } from '#/config/codes/Constants'
import { PAYMENT_CASH, PAYMENT_ONLINE_PAYMENT, PAYMENT_WALLET } from '#/config/codes/paymentCodes'
import type { Numeric } from '#/config/codes/TripPricing'
import type { FoodOrder } from '#/core/records/food'
import { noteAtOnce, notesOf } from '#/core/store/jobNotes'
import { changeOrder } from '#/features/food/orderInHand'
import { useCash } from '#/features/food/useOrder'
import { useTip } from '#/jobs/TripEnd/useTip'
import { useEvents } from '#/jobs/useEvents'
import { read } from '#/live/fare/fareParts'
import { FoodDeliveryApi } from '#/net/clients/FoodDeliveryApi'
import { formatAmount } from '#/rules/amounts'
import { Strings } from '#/strings/Strings'
import { AlertDialog } from '#/ui/dialogs/AlertDialog'

const isPaid = ({ payment_done }: FoodOrder) => Number(payment_done) === 1 || payment_done === 'Y'

/** What the customer owes, and whether the driver is at his door and has got it. */
export function usePayment(order: FoodOrder) {
  const { id } = order
  const mode = Number(order.payment_mode)
  const tip = useTip(id)
  const [reachedAtLocation, setReachedAtLocation] = useState(false)
  const [tipJustPaid, setTipJustPaid] = useState<number>()

  const cash = useCash(id)

  // It comes with each position near the customer, so an order that is not paid yet is asked about until it is.
  useEvents(['ArrivingAtDelivery'], function checkIfPaymentDone() {
    setReachedAtLocation(true)
    if (mode !== PAYMENT_ONLINE_PAYMENT || isPaid(order)) return
    FoodDeliveryApi.getTripDetails(id, reply => {
      if (isPaid(reply.order)) changeOrder(id, { payment_done: reply.order.payment_done })
    })
  })

  const isCashTip = Number(tip?.payment_mode) === PAYMENT_CASH
  const cashTip = isCashTip ? read(tip?.amount) : 0

  // He may turn to another order, or his phone drop the page, before he completes this one. Meanwhile the customer may
  // have ordered more, or given a tip.
  const job = { type: TRIP_TYPE_FOOD_DELIVERY, id }
  const withTip = (amount: Numeric | undefined) => read(amount) + cashTip
  const { collectedCash = -1 } = notesOf(job)
  // At his door he is not asked again for a few cents more, but for a tip of which the driver hears only now.
  const collectCash = tipJustPaid === undefined ? collectedCash >= withTip(cash.data) : tipJustPaid >= cashTip
  function noteCash(): void {
    setTipJustPaid(cashTip)
    noteAtOnce(job, { collectedCash: withTip(cash.data ?? order.est_fare) })
  }

  function onCollectCashClicked(): void {
    if (!cashTip) {
      noteCash()
      return
    }
    AlertDialog.show({
      message: Strings.formatString(Strings.collectTipConfirmMsg, formatAmount(tip?.amount)),
      positiveButton: {
        title: Strings.btnOkay,
        onPress() {
          AlertDialog.hide()
          noteCash()
        },
      },
    })
  }

  const paymentDone = collectCash || isPaid(order) || (mode === PAYMENT_WALLET && reachedAtLocation)
  return {
    mode,
    cash,
    tip,
    isCashTip,
    reachedAtLocation,
    paymentDone,
    collectCash,
    onCollectCashClicked,
  }
}

export type Payment = ReturnType<typeof usePayment>
