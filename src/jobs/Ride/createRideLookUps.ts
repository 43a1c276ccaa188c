import { type Id, isSameId } from '#/base/ids'
import { COMMON_USER_TYPE_PASSENGER } from '#/config/codes/Constants'
import type { TripRecord } from '#/core/records/taxi'
import { changeJob, storedJob } from '#/live/inHand/heldJobs'
import { DriverProfileApi } from '#/net/clients/DriverProfileApi'
import { tripApi } from '#/net/clients/tripApi'
import { showFailureToast } from '#/ui/dialogs/toasts'
import type { RideScreen } from './rideState'

/**
 * Learns what a trip's own record does not tell. Each thing is asked for once, however often the trip is loaded; only a
 * rider who could not be read is asked for again, for without him the driver cannot call anybody.
 */
export function createRideLookUps(
  { read, write }: RideScreen,
  tripType: number,
  api: Pick<typeof tripApi, 'getUserTripCount'>,
) {
  const storedTrip = (id: Id | undefined) => storedJob<TripRecord>(tripType, id)
  const asked = new Set<string>()
  let hasHeldUp = false

  function isNew(question: string): boolean {
    if (asked.has(question)) return false
    asked.add(question)
    return true
  }

  /** Answers come in any order, and some after the trip has ended. */
  function merge(id: Id | undefined, found: Partial<TripRecord>): void {
    if (!storedTrip(id)) return
    changeJob(found)
    write({ trip: { ...read().trip, ...found } })
  }

  function getReputation(user_id: Id): void {
    tripApi.getUserRatings({ user_id, service_type: tripType }, ({ rating }) => {
      const average = Number(rating?.total_rating) / Number(rating?.no_of_rating)
      if (Number.isFinite(average) && average) write({ userRatings: average })
    })
    api.getUserTripCount(
      { user_type: COMMON_USER_TYPE_PASSENGER, user_id },
      reply => {
        if (reply?.count != null) write({ userTripsCount: Number(reply.count) })
      },
      showFailureToast,
    )
  }

  return {
    getRider({ id, user_id, user: known }: TripRecord): void {
      const question = `rider ${user_id}`
      if (!user_id || !isNew(question)) return
      // Only the first question holds the driver up.
      if (!hasHeldUp) write({ isRiderAwaited: !known })
      hasHeldUp = true
      tripApi.getTripUser(
        user_id,
        ({ user }) => {
          merge(id, { user })
          write({ isRiderAwaited: false })
        },
        () => {
          asked.delete(question)
          write({ isRiderAwaited: false })
        },
      )
      getReputation(user_id)
    },

    /** A record that was read anew is laid over the kept one, whose name may be that of the former vehicle type. */
    withoutOldVehicleType(trip: TripRecord): TripRecord {
      const { vehicle_type_id: oldId, vehicle_type: oldName } = storedTrip(trip.id) ?? {}
      const isOld = oldId && !isSameId(oldId, trip.vehicle_type_id) && trip.vehicle_type === oldName
      return isOld ? { ...trip, vehicle_type: undefined } : trip
    },

    getVehicleType({ id, vehicle_type, vehicle_type_id }: TripRecord): void {
      if (vehicle_type) write({ vehicleType: vehicle_type })
      else if (vehicle_type_id && isNew(`vehicle type ${vehicle_type_id}`))
        DriverProfileApi.getVehicleTypeDetail(vehicle_type_id, ({ type = '' }) => {
          write({ vehicleType: type })
          merge(id, { vehicle_type: type })
        })
    },
  }
}
