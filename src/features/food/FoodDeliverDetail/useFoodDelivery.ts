import type { StackScreenProps } from '@react-navigation/stack'
import { useState } from 'react'
import { inFigures } from '#/base/geo'
import { TRIP_TYPE_FOOD_DELIVERY } from '#/config/codes/Constants'
import { keepAsker } from '#/core/navigation/asker'
import type { RouteParams } from '#/core/navigation/RouteParams'
import type { FoodOrder } from '#/core/records/food'
import { isSameJob } from '#/core/store/jobNames'
import { note } from '#/core/store/jobNotes'
import { changeOrder, leaveOrder, noteDelivery, orderName, storedOrder } from '#/features/food/orderInHand'
import { useOrder, useOrderReader } from '#/features/food/useOrder'
import { createEndAddress } from '#/jobs/OnTrip/createEndAddress'
import type { Stop } from '#/jobs/OnTrip/createRoad'
import { addressOf, forgetEnd, keepEnd, measureEnd, noteEndAskedFor } from '#/jobs/OnTrip/jobEnd'
import { useOpinion } from '#/jobs/TripEnd/useRating'
import { useEvents } from '#/jobs/useEvents'
import { endedJob, isHis } from '#/live/inHand/heldJobs'
import { forgetJobEnd, keepJobEnd } from '#/live/inHand/showJobEnd'
import { FoodDeliveryApi } from '#/net/clients/FoodDeliveryApi'
import { tripApi } from '#/net/clients/tripApi'
import type { GiveUp } from '#/net/request/operation'
import { Strings } from '#/strings/Strings'
import { showErrorToast } from '#/ui/dialogs/toasts'
import { usePayment } from './usePayment'

export type FoodDeliveryProps = StackScreenProps<RouteParams, 'FoodDeliverDetail'>

const customerOf = ({ delivery_location_details: place }: FoodOrder): Stop => ({
  latitude: place?.delivery_latitude,
  longitude: place?.delivery_longitude,
  address: place?.delivery_address,
})

/** The end of an order: the customer pays, the driver hands it over, and rates the customer. */
export function useFoodDelivery({ route }: FoodDeliveryProps) {
  const order = useOrder(route.params.item)
  const { id } = order
  const job = orderName(id)
  const driver_id = order.partner_id ?? ''
  const { read, stopReading } = useOrderReader(route.key)
  const [phase, setPhase] = useState<'waiting' | 'delivering' | 'rating' | 'over'>(() =>
    isSameJob(endedJob(), job) ? 'rating' : 'waiting',
  )
  // The order is paid by now. The driver's note of the cash is deleted together with the order, so the order itself is
  // marked as paid here.
  const paidOrder: FoodOrder = { ...order, payment_done: 1 }
  const payment = usePayment(phase === 'rating' || phase === 'over' ? paidOrder : order)
  const { rating, setRating } = useOpinion()
  const [endAddress] = useState(() => createEndAddress(() => customerOf(storedOrder(id) ?? order)))

  function onDelivered(): void {
    noteDelivery(id)
    keepJobEnd(TRIP_TYPE_FOOD_DELIVERY, paidOrder)
    setPhase('rating')
  }

  /**
   * Loads the order again: the delivery may have succeeded though the reply was lost. Then `giveUp` ends the failed
   * call and its message.
   */
  function reread(giveUp?: GiveUp): void {
    read(order, {
      isWanted: () => isHis(job),
      onRead(found) {
        changeOrder(id, found)
        note(job, { isEndAskedFor: false })
      },
      onDelivered() {
        giveUp?.()
        onDelivered()
      },
    })
  }

  useEvents(['catch_up'], () => {
    if (phase === 'waiting') reread()
  })

  useEvents(['current_location'], endAddress.approach)

  /** Completes the order. */
  async function onReachedClicked(): Promise<void> {
    setPhase('delivering')
    stopReading()
    const end = await keepAsker(measureEnd(job, customerOf(order)))
    if (!end) {
      setPhase('waiting')
      return showErrorToast(Strings.msgNoLocationFound)
    }
    if (isHis(job)) keepEnd(job, end)
    const address = await keepAsker(addressOf(end, endAddress))
    // The order may have been cancelled while the address was looked up. If the driver only has another job open by
    // now, the delivery is sent all the same.
    if (!isHis(job)) return
    noteEndAskedFor(job, end, address)
    const giveUp = FoodDeliveryApi.completeTrip(
      {
        delivery_trip_id: id,
        driver_id,
        delivery_distance: end.distance.toFixed(2),
        pickup_distance: end.pickUpDistance.toFixed(2),
        dropoff_location: address || inFigures(end.place),
        dropoff_latitude: end.place.latitude,
        dropoff_longitude: end.place.longitude,
      },
      onDelivered,
      errorCode => {
        if (errorCode !== undefined && isHis(job)) forgetEnd(job)
        setPhase('waiting')
        reread(giveUp)
      },
    )
  }

  function onRate(): void {
    if (phase !== 'rating') return
    setPhase('over')
    const leave = () => {
      forgetJobEnd()
      leaveOrder(route.key)
    }
    if (!rating) {
      leave()
      return
    }
    const parties = { from_user_id: driver_id, to_user_id: order.customer_id ?? '' }
    tripApi.addRating(
      { trip_id: id, trip_type: TRIP_TYPE_FOOD_DELIVERY, ...parties, rate: rating, review: '' },
      leave,
      leave,
    )
  }

  return {
    order,
    payment,
    mayComplete: phase === 'waiting' && payment.reachedAtLocation && payment.paymentDone,
    isDelivering: phase === 'delivering',
    showRating: phase === 'rating',
    rating,
    setRating,
    onReachedClicked,
    onRate,
  }
}
