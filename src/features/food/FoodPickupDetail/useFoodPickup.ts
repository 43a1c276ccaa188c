import { StackActions } from '@react-navigation/native'
import type { StackScreenProps } from '@react-navigation/stack'
import { useEffect, useState } from 'react'
import {
  ORDER_STATUS_APPROACHING,
  ORDER_STATUS_ARRIVED,
  ORDER_STATUS_DRIVER_CANCELLED,
  ORDER_STATUS_PICKED_UP,
  TRIP_TYPE_FOOD_DELIVERY,
} from '#/config/codes/Constants'
import type { RouteParams } from '#/core/navigation/RouteParams'
import type { FoodOrder } from '#/core/records/food'
import {
  CANCELLATION_EVENTS,
  CANCELLATIONS,
  changeOrder,
  hasSameOrderId,
  isReady,
  keepOrder,
  leaveOrder,
  orderName,
  statusOf,
  storedOrder,
} from '#/features/food/orderInHand'
import { useOrder, useOrderReader } from '#/features/food/useOrder'
import { askToCancel, type CancelReason } from '#/jobs/OnTrip/jobDialogs'
import { useEvents } from '#/jobs/useEvents'
import { giveBack, sayOnScreen } from '#/live/inHand/parting'
import { FoodDeliveryApi } from '#/net/clients/FoodDeliveryApi'
import { Strings } from '#/strings/Strings'
import { confirm } from '#/ui/dialogs/confirm'
import { showToast } from '#/ui/dialogs/toasts'

export type FoodPickupProps = StackScreenProps<RouteParams, 'FoodPickupDetail'>

/** The steps at the vendor: the driver arrives, checks the items once they are ready, and takes them. */
export function useFoodPickup({ navigation, route }: FoodPickupProps) {
  const order = useOrder(route.params.item)
  const { id } = order
  const status = statusOf(order)
  const [confirmed, setConfirmed] = useState(false)
  const [isSending, setIsSending] = useState(false)
  const common = { _path: id, driver_id: order.partner_id ?? undefined, user_id: order.customer_id }

  // The live order's screen beneath this one hears the same events, and removes the order.
  useEvents(CANCELLATION_EVENTS, (event, key) => {
    if (hasSameOrderId(event, id)) sayOnScreen(orderName(id), CANCELLATIONS[key], showToast)
  })

  // Closes this screen only, not an offer that may lie on top of it by now.
  const isPickedUp = status === ORDER_STATUS_PICKED_UP
  useEffect(() => {
    if (!isPickedUp) return
    navigation.dispatch({ ...StackActions.pop(), source: route.key, target: navigation.getState().key })
  }, [isPickedUp, navigation, route.key])

  const { read, stopReading } = useOrderReader(route.key)
  const reread = (onRead?: (found: FoodOrder) => void) =>
    read(order, {
      isWanted: () => !!storedOrder(id),
      onRead(found) {
        onRead?.(found)
        keepOrder(found)
      },
    })

  function onReachedClicked(): void {
    const delivery_status =
      status === ORDER_STATUS_APPROACHING ? ORDER_STATUS_ARRIVED : ORDER_STATUS_PICKED_UP
    setIsSending(true)
    stopReading()
    const giveUp = FoodDeliveryApi.updateTripStatus(
      { ...common, delivery_status },
      () => {
        setIsSending(false)
        changeOrder(id, { delivery_status })
        reread()
      },
      () => {
        setIsSending(false)
        reread(found => {
          if (statusOf(found) === delivery_status) giveUp?.()
        })
      },
    )
  }

  function onCancel(why: CancelReason): void {
    const step = { ...common, delivery_status: ORDER_STATUS_DRIVER_CANCELLED, ...why }
    setIsSending(true)
    giveBack(
      orderName(id),
      (onDone, onFailure) =>
        FoodDeliveryApi.updateTripStatus(step, onDone, (message, errorCode) => {
          // What has become of the order may take longer to find out.
          setIsSending(false)
          onFailure(message, errorCode)
        }),
      isGone => (isGone ? leaveOrder(route.key) : reread()),
    )
  }

  const hasArrived = status >= ORDER_STATUS_ARRIVED
  return {
    order,
    hasArrived,
    confirmed,
    isSending,
    mayConfirm: status === ORDER_STATUS_ARRIVED && isReady(order),
    mayStep: hasArrived ? confirmed && !isPickedUp : status === ORDER_STATUS_APPROACHING,
    onReachedClicked,

    onConfirmItems: () =>
      confirm({
        title: Strings.confirm_pickup_item_title,
        message: Strings.confirm_pickup_item_msg,
        yes: Strings.btnOkay,
        no: Strings.btnCANCEL,
        onYes: () => setConfirmed(true),
      }),

    onCancelTrip: () =>
      askToCancel(
        {
          title: Strings.cancelOrderHeaderTitle,
          message: Strings.AreyoucancelOrder,
          showOtherReason: true,
        },
        { tripType: TRIP_TYPE_FOOD_DELIVERY, tripStatus: status },
        onCancel,
      ),
  }
}
