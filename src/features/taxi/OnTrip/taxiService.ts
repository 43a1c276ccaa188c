import { PixelRatio } from 'react-native'
import type { TripRecord } from '#/app/core/records/taxi'
import type { Id } from '#/base/ids'
import {
  RIDE_ALREADY_CANCELED,
  STATUS_ADMIN_CENCELED,
  STATUS_ARRIVING,
  STATUS_IN_PROGRESS,
  STATUS_RIDE_CANCELED,
  TRIP_TYPE_NORMAL,
} from '#/config/codes/Constants'
import { EditionConfig } from '#/config/edition/EditionConfig'
import type { JobService } from '#/features/jobs/OnTrip/JobService'
import { storedJob } from '#/features/jobs/OnTrip/keptJob'
import { secondsWaited } from '#/features/jobs/OnTrip/waitingPeriods'
import { passengerOf, readPassenger } from '#/features/jobs/Ride/contact'
import { tripApi } from '#/net/clients/tripApi'
import { device } from '#/platform/device'
import { Strings } from '#/strings/Strings'

/** What the phone keeps of a trip; nothing when it keeps another. */
export const storedTrip = (id: Id | undefined) => storedJob<TripRecord>(TRIP_TYPE_NORMAL, id)

export const taxiService: JobService<TripRecord> = {
  type: TRIP_TYPE_NORMAL,
  route: 'OnTrip',
  idField: 'trip_id',
  statusField: 'trip_status',
  cancelEvents: {
    onUserCancel: 'user_cancelled_trip',
    onAdminCancel: 'admin_cancelled_trip',
    driver_change: 'driver_changed',
  },
  notices: {
    [STATUS_RIDE_CANCELED]: 'user_cancelled_trip',
    [STATUS_ADMIN_CENCELED]: 'admin_cancelled_trip',
  },
  endingCodes: { step: () => [RIDE_ALREADY_CANCELED] },
  followsLink: true,
  trustsStoredJob: false,
  needsAddress: true,

  nextStop: trip =>
    Number(trip.trip_status) === STATUS_IN_PROGRESS
      ? {
          latitude: trip.dropoff_latitude,
          longitude: trip.dropoff_longitude,
          wayPoints: trip.way_points ?? [],
        }
      : { latitude: trip.pickup_latitude, longitude: trip.pickup_longitude },

  isMeasured: ({ is_manual }) => !!is_manual,

  mapPadding() {
    const edge = device.isIOS ? 100 : 100 - 50 / PixelRatio.get()
    return EditionConfig.onTripMapFit ? { top: edge, bottom: edge } : undefined
  },

  cancelQuestion(trip) {
    const { first_name = '', last_name = '' } = trip.user ?? {}
    const name = passengerOf(trip).first_name || `${first_name} ${last_name}`
    return {
      title: Strings.canceltripbtntitle,
      message: Strings.formatString(Strings.Areyoucanceltrip, name),
      showOtherReason: true,
    }
  },

  load: (id, onTrip, onError) =>
    tripApi.getTripDetails(id, ({ trip }) => onTrip(readPassenger(trip)), onError),

  step: ({ job, status, fields }, ...answers) =>
    tripApi.updateTripStatus(
      { ...fields, trip_status: status, ...(status !== STATUS_ARRIVING && { is_schedule: job.is_schedule }) },
      ...answers,
    ),

  end: ({ id, fields, meterFare }, ...answers) =>
    tripApi.completeTrip(
      {
        trip_id: id,
        ...fields,
        ...(meterFare !== undefined && { trip_fare: meterFare }),
        ...(EditionConfig.waitingTimerEnabled && { waiting_timeout: secondsWaited(STATUS_IN_PROGRESS) }),
      },
      ...answers,
    ),

  addPath: (id, points) => tripApi.addTripPath(id, TRIP_TYPE_NORMAL, points),
}
