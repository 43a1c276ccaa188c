/*
 * Supplies the parts of a running job that do not depend on the kind of ride: the place to drive
 * to next, and the question asked before a cancellation. Both are worked out from the trip record
 * alone.
 */
import { fullName } from '#/base/joinWords'
import { listOf } from '#/base/listOf'
import { RIDE_ALREADY_CANCELED, STATUS_IN_PROGRESS } from '#/config/codes/Constants'
import type { TripRecord } from '#/core/records/taxi'
import type { JobService } from '#/jobs/OnTrip/JobService'
import { Strings } from '#/strings/Strings'
import { passengerOf } from './contact'

/** What the services that carry a rider have in common for their running jobs. */
export const rideService = {
  endingCodes: { step: () => [RIDE_ALREADY_CANCELED] },
  followsLink: true,

  // Number lets a status that comes as text match too. Each status other than in progress leads to
  // the pickup, which gets no address or way points here.
  nextStop: trip =>
    Number(trip.trip_status) === STATUS_IN_PROGRESS
      ? {
          latitude: trip.dropoff_latitude,
          longitude: trip.dropoff_longitude,
          address: trip.dropoff_location,
          wayPoints: listOf(trip.way_points),
        }
      : { latitude: trip.pickup_latitude, longitude: trip.pickup_longitude },

  cancelQuestion(trip) {
    const name = passengerOf(trip).first_name || fullName(trip.user)
    return {
      title: Strings.canceltripbtntitle,
      message: Strings.formatString(Strings.Areyoucanceltrip, name),
      showOtherReason: true,
    }
  },
} satisfies Partial<JobService<TripRecord>>
