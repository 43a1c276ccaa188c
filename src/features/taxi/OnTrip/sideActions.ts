/*
 * Hands a taxi trip, its rider and the current session to the sharing helper, unless the trip has
 * no id.
 */
import type { TripRecord } from '#/app/core/records/taxi'
import { store } from '#/app/core/store/store'
import { TRIP_TYPE_NORMAL } from '#/config/codes/Constants'
import { Utils } from '#/config/resources/Utils'

export function onShareTrip({ id, user }: TripRecord): void {
  if (id === undefined) return
  Utils.shareTrip({ session: store.getState().session, tripId: id, tripType: TRIP_TYPE_NORMAL, user })
}
