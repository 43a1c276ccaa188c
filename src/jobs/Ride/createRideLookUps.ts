import { type Id, isSameId } from '#/base/ids'
import { COMMON_USER_TYPE_PASSENGER } from '#/config/codes/Constants'
import type { TripRecord } from '#/core/records/taxi'
import { createQuestions } from '#/jobs/OnTrip/createQuestions'
import { changeJob, storedJob } from '#/live/inHand/heldJobs'
import { DriverProfileApi } from '#/net/clients/DriverProfileApi'
import { tripApi } from '#/net/clients/tripApi'
import { showFailureToast } from '#/ui/dialogs/toasts'
import type { RideScreen } from './rideState'

/** Asks for what a trip's own record does not tell, such as who the rider is. */
export function createRideLookUps(
  { read, write }: RideScreen,
  tripType: number,
  api: Pick<typeof tripApi, 'getUserTripCount'>,
) {
  const storedTrip = (id: Id | undefined) => storedJob<TripRecord>(tripType, id)
  const { ask, stop } = createQuestions()
  let hasAsked = false

  /** Adds an answer to the trip. Answers come in any order, and some only after the trip has ended. */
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
      if (!user_id) return
      ask(`rider ${user_id}`, onFailure => {
        // Only the first question shows the rider's row as loading. Later it keeps what it shows.
        if (!hasAsked) write({ isRiderAwaited: !known })
        hasAsked = true
        tripApi.getTripUser(
          user_id,
          ({ user }) => {
            merge(id, { user })
            write({ isRiderAwaited: false })
          },
          () => {
            write({ isRiderAwaited: false })
            onFailure()
          },
        )
        getReputation(user_id)
      })
    },

    /**
     * Takes the name and the prices of the former vehicle type out of a record that was read anew. They may still be in
     * it, because it is laid over the kept record.
     */
    withoutOldVehicleType(trip: TripRecord): TripRecord {
      const { vehicle_type_id: oldId, vehicle_type: oldName, pricing } = storedTrip(trip.id) ?? {}
      if (!oldId || isSameId(oldId, trip.vehicle_type_id)) return trip
      return {
        ...trip,
        ...(trip.vehicle_type === oldName && { vehicle_type: undefined }),
        ...(trip.pricing === pricing && { pricing: undefined }),
      }
    },

    getVehicleType({ id, vehicle_type, vehicle_type_id }: TripRecord): void {
      if (vehicle_type) write({ vehicleType: vehicle_type })
      else if (vehicle_type_id)
        ask(`vehicle type ${vehicle_type_id}`, onFailure =>
          DriverProfileApi.getVehicleTypeDetail(
            vehicle_type_id,
            ({ type = '' }) => {
              write({ vehicleType: type })
              merge(id, { vehicle_type: type })
            },
            onFailure,
          ),
        )
    },

    ask,
    stop,
  }
}
