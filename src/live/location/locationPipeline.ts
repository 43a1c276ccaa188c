import { type LocationFix, metresBetween, placeOf } from '#/base/geo'
import {
  ABOARD,
  ORDER_STATUS_PICKED_UP,
  STATUS_ACCEPTED,
  TRIP_TYPE_FOOD_DELIVERY,
  TRIP_TYPE_NORMAL,
} from '#/config/codes/Constants'
import { EventBus } from '#/core/EventBus'
import { type SessionRecord, setSessionField, store, type TripSlice } from '#/core/store/store'
import { liveState } from '#/live/channel/liveState'
import { publishIfConnected } from '#/live/channel/peerMessages'
import { rollOverOnlineHours } from '#/live/hours/rollOverOnlineHours'
import { pathOf } from '#/live/inHand/roads'
import { RemoteLogger } from '#/net/reports/RemoteLogger'
import { serverTime } from '#/platform/phoneClock'
import { isReliable } from '#/platform/position'
import { isOnTrip } from '#/rules/isOnTrip'
import { arriveAtPickup } from './arriveAtPickup'
import { followFoodOrder } from './followFoodOrder'
import { noteQuality } from './jobChecks'
import { watchOperationArea } from './operationArea'
import { checkQueueGeofence } from './queue'
import { noteWhereabouts, recordTripPath } from './recordTripPath'
import { sendLocation } from './sendLocation'
import { sendRoadsInTurn } from './sendRoads'
import { surePlaces } from './surePlaces'

/** Whether the driver is so near the end of a taxi trip that he can be offered the next one. */
function isFreeSoon(fix: LocationFix, { currentTrip, nextTrip, trip }: TripSlice): boolean {
  if (currentTrip.type !== TRIP_TYPE_NORMAL || !ABOARD.includes(currentTrip.status) || nextTrip?.id)
    return false
  const dropoff = placeOf(trip?.dropoff_latitude, trip?.dropoff_longitude)
  const radius = store.getState().session.company_config?.trip_config.dropoff_radius || 0
  return !!dropoff && metresBetween(fix, dropoff) <= radius
}

function followJob(fix: LocationFix, slice: TripSlice): void {
  const { type, status } = slice.currentTrip
  noteWhereabouts(fix)
  if (type === TRIP_TYPE_FOOD_DELIVERY) {
    recordTripPath(fix, status !== ORDER_STATUS_PICKED_UP)
    followFoodOrder(fix, slice)
  } else {
    // If there is a path, the customer is aboard, even if the status is older because the server's reply was lost.
    if (ABOARD.includes(status) || pathOf(slice.currentTrip)) recordTripPath(fix, false)
    if (status === STATUS_ACCEPTED) arriveAtPickup(fix, slice)
  }
  sendLocation(fix)
}

/** The report that the server gets with each position. */
const reportOf = (fix: LocationFix, session: SessionRecord, { currentTrip, trip }: TripSlice) => ({
  user_id: session.user?.id,
  lat: fix.latitude,
  long: fix.longitude,
  speed: Math.floor(fix.speed ?? 0),
  service_type: session.HomeArray.map(({ service_type_id }) => service_type_id).join(','),
  company_id: session.company?.company_id ?? '1',
  trip_id: currentTrip.id ?? '-1',
  trip_type: currentTrip.type ?? '-1',
  trip_user: trip?.user_id || trip?.requested_by || trip?.customer_id || '',
  accuracy: fix.accuracy,
  time: serverTime(),
})

/** Handles every position of the phone. */
export function handleLocationFix(fix: LocationFix): void {
  if (fix.isMock) {
    EventBus.post('location_ismock', true)
    RemoteLogger.w('location_is_mock', { event_name: 'location_is_mock' })
    return
  }
  EventBus.post('location_ismock', false)
  noteQuality(fix)
  const { session, trip } = store.getState()
  if (session.isOnline && session.is_logged_in) {
    const isWorking = isOnTrip()
    if (isWorking) followJob(fix, trip)
    EventBus.post('current_location', fix)
    store.dispatch(setSessionField('current_location', { region: fix }))
    const isFree = isWorking && isFreeSoon(fix, trip)
    const report = publishIfConnected(liveState.locationTopic, {
      ...reportOf(fix, session, trip),
      ...(isFree && { is_free: 1 }),
    })
    if (isReliable(fix)) {
      const places = surePlaces(fix)
      // The server only lets a driver into a queue if it knows his position, so that must be sent first.
      if (session.company_config?.module_config.queue_servivce_enabled === 'Y')
        report.then(isSent => isSent && checkQueueGeofence(places))
      watchOperationArea(places)
    }
    sendRoadsInTurn()
  }
  rollOverOnlineHours()
}
