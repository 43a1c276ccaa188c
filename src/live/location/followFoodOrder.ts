import { type LocationFix, placeOf } from '#/base/geo'
import {
  ORDER_STATUS_APPROACHING,
  ORDER_STATUS_ASSIGNED,
  ORDER_STATUS_PICKED_UP,
} from '#/config/codes/Constants'
import { EventBus } from '#/core/EventBus'
import { store } from '#/core/store/store'
import type { TripSlice } from '#/core/store/TripSlice'
import { followUp } from '#/live/inHand/followUp'
import { changeJob, isWithoutScreen, noteArrivalAtDelivery } from '#/live/inHand/heldJobs'
import { FoodDeliveryApi } from '#/net/clients/FoodDeliveryApi'
import { hasRecord, isNear, isStillAt, rereadJob, tellOnce } from './jobChecks'

/** Tells the server that the courier is near the vendor. */
function approachVendor(fix: LocationFix, { currentTrip, trip: order = {} }: TripSlice): void {
  const { company_config, user } = store.getState().session
  const { id } = currentTrip
  const { vendor } = order
  // The vendor is looked up after the order, so it may not be known yet.
  if (id === undefined || user?.id === undefined || !vendor) return
  const place = placeOf(vendor.latitude, vendor.longitude)
  if (!isNear(fix, place, company_config?.delivery_config.pickup_radius)) return

  const step = { _path: id, delivery_status: ORDER_STATUS_APPROACHING, driver_id: user.id }
  function noteApproach(): void {
    if (!isStillAt(currentTrip)) return
    EventBus.post('DELonApproaching', { details: { id } })
    changeJob({ delivery_status: ORDER_STATUS_APPROACHING }, ORDER_STATUS_APPROACHING)
  }
  const tell = (...answers: [() => void, () => void]) =>
    FoodDeliveryApi.updateTripStatus({ ...step, user_id: order.customer_id }, ...answers)
  // If no screen asked how the order stands, the server would refuse this again and again.
  const reread = () => void (isWithoutScreen(currentTrip) ? followUp(currentTrip) : rereadJob())
  tellOnce(currentTrip, tell, noteApproach, reread)
}

function approachCustomer(fix: LocationFix, { currentTrip, trip: order = {} }: TripSlice): void {
  const { delivery_latitude, delivery_longitude } = order.delivery_location_details ?? {}
  const radius = store.getState().session.company_config?.trip_config.pickup_radius
  if (!hasRecord(order) || !isNear(fix, placeOf(delivery_latitude, delivery_longitude), radius)) return
  noteArrivalAtDelivery()
  EventBus.post('ArrivingAtDelivery', currentTrip)
}

/** Notices by the courier's position that he comes near the vendor, and later the customer. */
export function followFoodOrder(fix: LocationFix, slice: TripSlice): void {
  const { status } = slice.currentTrip
  if (status === ORDER_STATUS_ASSIGNED) approachVendor(fix, slice)
  if (status === ORDER_STATUS_PICKED_UP) approachCustomer(fix, slice)
}
