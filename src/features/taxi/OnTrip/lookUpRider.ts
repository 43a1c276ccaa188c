/*
 * Sends three independent requests about a rider. His record goes to the caller's callback, his
 * average rating and trip count into the screen's state.
 */
import type { Id } from '#/app/store/SessionRecord'
import type { TripRecord } from '#/app/store/TripSlice'
import { COMMON_USER_TYPE_PASSENGER, getErrorForCode, TRIP_TYPE_NORMAL } from '#/config/Constants'
import { tripApi } from '#/net/tripApi'
import { showErrorToast } from '#/ui/toasts'
import type { OnTripScreen } from './onTripState'

/** Learns who the rider is, how others found him, and how often he has travelled. */
export function lookUpRider(
  riderId: Id,
  { write }: OnTripScreen,
  onRider: (user?: TripRecord['user']) => void,
): void {
  // A failure calls onRider without a user, so the caller hears of either outcome.
  tripApi.getTripUser(
    riderId,
    ({ user }) => onRider(user),
    () => onRider(),
  )

  tripApi.getUserRatings({ user_id: riderId, service_type: TRIP_TYPE_NORMAL }, ({ rating }) => {
    // A total of 45 from 10 ratings gives 4.5. Without ratings, 0 / 0 is NaN and nothing is
    // written.
    const average = Number(rating?.total_rating) / Number(rating?.no_of_rating)
    if (Number.isFinite(average) && average) write({ userRatings: average })
  })

  tripApi.getUserTripCount(
    { user_type: COMMON_USER_TYPE_PASSENGER, user_id: riderId },
    reply => {
      // A count of 0 is written too.
      if (reply?.count != null) write({ userTripsCount: reply.count })
    },
    (message, errorCode) => showErrorToast(getErrorForCode(errorCode) ?? message),
  )
}
