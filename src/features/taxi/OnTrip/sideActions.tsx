/*
 * Carries out what the driver can do beside the trip itself: navigate, chat, look at tolls or add
 * one, and share the trip. Callers pass in the trip record, while sharing and adding a toll also
 * read the session from the store at the moment of the call. Navigation takes its target from
 * nextStop, so the pickup or drop-off is chosen in one place.
 */
import { NavigationService } from '#/app/core/navigation/NavigationService'
import type { TripRecord } from '#/app/core/records/taxi'
import { store } from '#/app/core/store/store'
import { STATUS_IN_PROGRESS, TRIP_TYPE_NORMAL } from '#/config/codes/Constants'
import { Utils } from '#/config/resources/Utils'
import type { Stop } from '#/features/jobs/OnTrip/createRoad'
import { NavigationOptions } from '#/features/jobs/OnTrip/NavigationOptions'
import { tripApi } from '#/net/clients/tripApi'
import { Strings } from '#/strings/Strings'
import { BottomAlertDialog } from '#/ui/dialogs/BottomAlertDialog'

/**
 * A status that comes as text matches too, and a missing one turns into NaN, which equals nothing,
 * so the pickup is then the target.
 */
const isUnderWay = ({ trip_status }: TripRecord) => Number(trip_status) === STATUS_IN_PROGRESS

/** Where the driver is to go next, with the stops between. */
export function nextStop(trip: TripRecord): Stop {
  return isUnderWay(trip)
    ? {
        latitude: trip.dropoff_latitude,
        longitude: trip.dropoff_longitude,
        wayPoints: trip.way_points ?? [],
      }
    : { latitude: trip.pickup_latitude, longitude: trip.pickup_longitude }
}

/** Offers the navigation apps of the phone, where there are any. */
export async function openNavigationOptions(trip: TripRecord): Promise<void> {
  const { latitude, longitude, wayPoints = [] } = nextStop(trip)
  // A coordinate of 0 counts as missing, just like undefined. The phone is asked last, so
  // openNavigation runs only with both coordinates, and the sheet opens only if its answer is
  // truthy.
  if (!latitude || !longitude || !(await Utils.openNavigation(latitude, longitude, wayPoints))) return
  BottomAlertDialog.show({
    cancelable: true,
    extraView: <NavigationOptions lat={latitude} lng={longitude} wayPoints={wayPoints} />,
  })
}

export function onChatClicked({ id, user_id }: TripRecord): void {
  NavigationService.push('Chat', { tripId: id, userId: user_id })
}

export function viewToll({ id }: TripRecord): void {
  if (id === undefined) return
  NavigationService.push('ViewTolls', { tripId: id })
}

export function onShareTrip({ id, user }: TripRecord): void {
  if (id === undefined) return
  Utils.shareTrip({ session: store.getState().session, tripId: id, tripType: TRIP_TYPE_NORMAL, user })
}

/** Nothing is sent for an amount that is none. */
export function addToll(trip: TripRecord, amount: string): void {
  const { user, current_location } = store.getState().session
  // Negating "> 0" also stops text that is no number: "abc" gives NaN, for which "<= 0" would be
  // false and let it through.
  if (!(Number(amount) > 0) || trip.id === undefined || !current_location) return
  const { latitude, longitude } = current_location.region
  // An empty or zero driver_id gives way to the id of the session's user. The amount goes out as
  // the text it came in.
  tripApi.addToll(
    {
      trip_request_id: trip.id,
      driver_id: trip.driver_id || (user?.id ?? ''),
      trip_tolls_amount: amount,
      tolls_latitude: latitude,
      tolls_longitude: longitude,
    },
    () => Utils.showToast(Strings.tollAdded),
  )
}
