import { useState } from 'react'
import { useSelector } from 'react-redux'
import { PAYMENT_CASH, PAYMENT_ONLINE_PAYMENT, PAYMENT_WALLET } from '#/config/codes/paymentCodes'
import type { Numeric } from '#/config/codes/TripPricing'
import type { FoodOrder } from '#/core/records/food'
import { noteAtOnce, notesOf } from '#/core/store/jobNotes'
import { changeOrder, orderName } from '#/features/food/orderInHand'
import { useCash, useGivenTip } from '#/features/food/useOrder'
import { restOf } from '#/jobs/TripEnd/restOf'
import { useEvents } from '#/jobs/useEvents'
import { toNumber } from '#/live/fare/fareParts'
import { FoodDeliveryApi } from '#/net/clients/FoodDeliveryApi'
import { formatAmount } from '#/rules/amounts'
import { Strings } from '#/strings/Strings'
import { AlertDialog } from '#/ui/dialogs/AlertDialog'

const isPaid = ({ payment_done }: FoodOrder) => Number(payment_done) === 1 || payment_done === 'Y'

/** What the customer owes, whether the driver is at his door, and whether he has the money. */
export function usePayment(order: FoodOrder) {
  const { id } = order
  const mode = Number(order.payment_mode)
  const tip = useGivenTip(order)
  const [reachedAtLocation, setReachedAtLocation] = useState(false)
  const [hasJustCollected, setHasJustCollected] = useState(false)

  const cash = useCash(id)
  // The amount that was loaded on the way counts until the server gives another one. At the customer's door that may
  // take long.
  const isUnread = cash.data === undefined && !Number(order.est_fare)

  // This event comes with each position near the customer. So an order that is not paid yet is checked again and again
  // until it is.
  useEvents(['ArrivingAtDelivery'], function checkIfPaymentDone() {
    setReachedAtLocation(true)
    if (mode !== PAYMENT_ONLINE_PAYMENT || isPaid(order)) return
    FoodDeliveryApi.getTripDetails(id, reply => {
      if (isPaid(reply.order)) changeOrder(id, { payment_done: reply.order.payment_done })
    })
  })

  const isCashTip = Number(tip?.payment_mode) === PAYMENT_CASH
  const cashTip = isCashTip ? toNumber(tip?.amount) : 0

  // The cash is noted on the phone: before the driver completes this order he may turn to another one, or the phone may
  // end the page. Meanwhile the customer may have ordered more, or given a tip: then the driver collects what is missing.
  const job = orderName(id)
  const withTip = (amount: Numeric | undefined) => toNumber(amount) + cashTip
  const { collectedCash, collectedTip } = useSelector(() => notesOf(job))
  const hasCollected = collectedCash !== undefined
  const missingTip = restOf(cashTip, collectedTip)
  // Once the driver has collected the cash, this screen no longer asks him for a few cents more. It only asks for a tip
  // of which he has not heard before. The same holds if the phone did not know the amount when he collected it: the
  // customer has paid what he owed.
  const missing =
    hasJustCollected || collectedCash === null ? missingTip : restOf(withTip(cash.data), collectedCash)
  const tipToCollect = Math.min(missing, missingTip)
  const collectCash = hasCollected && !missing
  function noteCash(): void {
    setHasJustCollected(true)
    const collected = isUnread ? null : withTip(cash.data ?? order.est_fare)
    noteAtOnce(job, { collectedCash: collected, collectedTip: cashTip })
  }

  function onCollectCashClicked(): void {
    if (!tipToCollect) {
      noteCash()
      return
    }
    AlertDialog.show({
      message: Strings.formatString(Strings.collectTipConfirmMsg, formatAmount(tipToCollect)),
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
    /** The phone does not know the amount. */
    isUnread,
    tip,
    isCashTip,
    reachedAtLocation,
    paymentDone,
    /** The driver has collected all the cash. */
    collectCash,
    /**
     * The amount that is still missing, if the driver has already collected cash. If both the order and the tip have
     * grown, this is the part for the order, and the question to the driver names the tip.
     */
    stillMissing: hasCollected && !paymentDone ? restOf(missing, tipToCollect) || missing : 0,
    onCollectCashClicked,
  }
}

export type Payment = ReturnType<typeof usePayment>
