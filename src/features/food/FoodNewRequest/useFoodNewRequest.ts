/*
 * Gathers what the offer popup shows and defines how its answers reach the server. The order comes
 * from the route; its vendor is taken from the order or loaded, and then serves both the distance
 * and the record of the job. The shared useRequestPopup receives the facts of the order together
 * with the callbacks to acknowledge, accept, reject and record it, and its result is passed on
 * with the order's own fields added.
 */
import type { StackScreenProps } from '@react-navigation/stack'
import { useCallback, useState } from 'react'
import {
  ORDER_STATUS_ASSIGNED,
  ORDER_STATUS_REJECTED,
  TRIP_TYPE_FOOD_DELIVERY,
} from '#/config/codes/Constants'
import type { RouteParams } from '#/core/navigation/RouteParams'
import type { FoodOrder, FoodVendor } from '#/core/records/food'
import { store } from '#/core/store/store'
import { statusOf } from '#/features/food/orderInHand'
import { isDisplayed } from '#/jobs/RequestPopup/isDisplayed'
import { usePickupDistance } from '#/jobs/RequestPopup/usePickupDistance'
import { useRequestPopup } from '#/jobs/RequestPopup/useRequestPopup'
import { FoodDeliveryApi } from '#/net/clients/FoodDeliveryApi'
import { type Load, useLoaded } from '#/ui/screen/useLoaded'

export type FoodNewRequestProps = StackScreenProps<RouteParams, 'FoodNewRequest'>

/**
 * Extra fields for the server, by the way in which the refusal came about. The keys must match the
 * values that useRequestPopup passes to reject as `how`.
 */
const REFUSALS = { refused: {}, late: { auto_reject: 'Y' }, closed: { auto_reject: 'K' } } as const

/**
 * A vendor that came with the order wins, and nothing is loaded then. Without a vendor_id there is
 * nothing to ask for either, so the result stays undefined.
 */
function useVendor({ vendor_details, vendor_id = '' }: FoodOrder) {
  const given = vendor_details?.location
  // Kept the same until vendor_id changes, so that a redraw does not hand useLoaded a new
  // function.
  const load = useCallback<Load<FoodVendor | undefined>>(
    (...answers) => FoodDeliveryApi.getVendorDetails(vendor_id, ...answers),
    [vendor_id],
  )
  const { data: found } = useLoaded(given || !vendor_id ? undefined : load)
  return given ?? found
}

/** The distance to the vendor in metres: the server's estimate if there is one, otherwise by road. */
function useDistance({ other_details }: FoodOrder, vendor: FoodVendor | undefined): number | undefined {
  // A missing or unreadable estimate becomes 0 and counts as none. With '850' the result is 850
  // and no vendor goes to usePickupDistance; with no estimate the vendor goes there.
  const given = Number(other_details?.est_pickup_distance) || 0
  const { distance } = usePickupDistance(given ? undefined : vendor)
  return given || distance
}

/** Asks the driver whether he takes an order. */
export function useFoodNewRequest(screen: FoodNewRequestProps) {
  const { body: order } = screen.route.params
  const { id, customer_id: user_id, vendor_id, delivery_status } = order
  // Read once, when the popup opens. Later changes of the session do not reach this popup.
  const [{ user, company_config }] = useState(() => store.getState().session)
  const driver_id = user?.id ?? ''
  const vendorDetails = useVendor(order)
  const common = { _path: id, driver_id, user_id }

  const popup = useRequestPopup(screen, {
    jobId: id,
    number: order.order_number,
    tripType: TRIP_TYPE_FOOD_DELIVERY,
    timeOut: order.request_time_out,
    isAssigned: statusOf(order) === ORDER_STATUS_ASSIGNED,
    mayGiveBack: true,
    cancellations: {
      DELonUserCancel: 'User has cancelled the order.',
      DELonVendorCancel: 'Vendor has cancelled the trip.',
      DELonVendorReject: 'Vendor has cancelled the order.',
      DELonAdminCancel: 'Admin has cancelled the order.',
    },
    acknowledge: () => FoodDeliveryApi.sendACK({ driver_id, order_id: id }),
    accept: (onAccepted, onFailure) =>
      FoodDeliveryApi.updateTripStatus(
        { ...common, delivery_status: ORDER_STATUS_ASSIGNED },
        onAccepted,
        onFailure,
      ),
    // The refusal's fields join the common ones: 'late' sends the rejected status with auto_reject
    // 'Y', 'refused' sends the status alone.
    reject: (how, ...ends) =>
      FoodDeliveryApi.updateTripStatus(
        { ...common, delivery_status: ORDER_STATUS_REJECTED, ...REFUSALS[how] },
        ...ends,
      ),
    // Holds the status that the offer came with, not the assigned one, and the vendor may still be
    // undefined here.
    record(): FoodOrder {
      const trip = { id, delivery_status, driver_id, user_id, vendor_id, vendor: vendorDetails }
      return { ...trip, trip_type: TRIP_TYPE_FOOD_DELIVERY }
    },
  })

  return {
    ...popup,
    order,
    vendorDetails,
    distance: useDistance(order, vendorDetails),
    showPrice: isDisplayed(company_config?.request_config.display_estimated_amount),
  }
}
