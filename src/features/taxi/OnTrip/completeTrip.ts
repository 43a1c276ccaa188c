import { isRequestPopup } from '#/app/core/navigation/jobRoutes'
import { NavigationService, navigationRef } from '#/app/core/navigation/NavigationService'
import type { TripRecord } from '#/app/core/records/taxi'
import { store } from '#/app/core/store/store'
import { STATUS_COMPLETED, STATUS_IN_PROGRESS, TRIP_TYPE_NORMAL } from '#/config/codes/Constants'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { secondsWaited } from '#/features/jobs/OnTrip/waitingPeriods'
import { showJobEnd } from '#/features/jobs/TripEnd/showJobEnd'
import { increaseLocationFrequency } from '#/live/channel/LiveChannelService'
import { dropTrip } from '#/live/events/dropTrip'
import { getAddressFromLatLng } from '#/live/location/LocationService'
import { tripApi } from '#/net/clients/tripApi'
import { RemoteLogger } from '#/net/reports/RemoteLogger'
import { pathOf } from './onTripState'
import { isInHand } from './tripStore'

/** What the server needs to close a trip here and now; nothing when nobody can tell where the driver is. */
export async function describeEnd(trip: TripRecord, meterFare: string | undefined) {
  const { session } = store.getState()
  const { region } = session.current_location ?? {}
  const address = region && (await getAddressFromLatLng(region).catch(() => ''))
  if (!address) return undefined
  return {
    trip_id: trip.id ?? '',
    driver_id: trip.driver_id || (session.user?.id ?? ''),
    distance: (pathOf(trip)?.distance ?? 0).toFixed(2),
    dropoff_location: address,
    dropoff_latitude: region.latitude,
    dropoff_longitude: region.longitude,
    ...(meterFare !== undefined && { trip_fare: meterFare }),
    currency: session.company?.company_currency,
    ...(EditionConfig.waitingTimerEnabled && { waiting_timeout: secondsWaited(STATUS_IN_PROGRESS) }),
  }
}

/** A request that rings at this moment keeps the screen until the driver has answered it. */
function afterRequest(goOn: () => void) {
  const isRinging = () => isRequestPopup(NavigationService.getRoute()?.name)
  if (!isRinging()) return goOn()
  const stop = navigationRef.addListener('state', () => {
    if (isRinging()) return
    stop()
    goOn()
  })
}

/** The server has closed the trip: the driver goes on to collect his money. */
export function leaveCompletedTrip(trip: TripRecord): void {
  afterRequest(() => {
    if (!isInHand(trip.id)) return
    const path = pathOf(trip)
    if (path) tripApi.addTripPath(path.trip_id, TRIP_TYPE_NORMAL, path.path)
    increaseLocationFrequency(false)
    showJobEnd(TRIP_TYPE_NORMAL, { ...trip, trip_status: STATUS_COMPLETED })
    dropTrip()
    RemoteLogger.setDefaultAttribute('label', '')
  })
}
