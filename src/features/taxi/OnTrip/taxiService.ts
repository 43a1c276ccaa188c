/*
 * Describes the normal taxi trip to the shared job code as one JobService object. It starts from
 * rideService and overrides what differs for a taxi; the spread has to come first, or it would
 * replace these entries. Loading, stepping and ending a trip go through tripApi, with the caller's
 * callbacks handed on.
 */
import { PixelRatio } from 'react-native'
import type { Id } from '#/base/ids'
import { STATUS_ARRIVING, TRIP_TYPE_NORMAL } from '#/config/codes/Constants'
import { EditionConfig } from '#/config/edition/EditionConfig'
import type { TripRecord } from '#/core/records/taxi'
import type { JobService } from '#/jobs/OnTrip/JobService'
import { readPassenger } from '#/jobs/Ride/contact'
import { rideService } from '#/jobs/Ride/rideService'
import { storedJob } from '#/live/inHand/heldJobs'
import { tripApi } from '#/net/clients/tripApi'
import { device } from '#/platform/device'

/** The stored record of this trip. Returns nothing if the phone has another job. */
export const storedTrip = (id: Id | undefined) => storedJob<TripRecord>(TRIP_TYPE_NORMAL, id)

export const taxiService: JobService<TripRecord> = {
  ...rideService,
  type: TRIP_TYPE_NORMAL,
  route: 'OnTrip',
  cancelEvents: {
    onUserCancel: 'user_cancelled_trip',
    onAdminCancel: 'admin_cancelled_trip',
    driver_change: 'driver_changed',
  },
  needsAddress: true,

  // The conversion matters for a flag sent as text: "0" is a truthy string, but Number turns it
  // into 0 and so into false.
  isMeasured: ({ is_manual }) => !!Number(is_manual),

  mapPadding() {
    // Outside iOS the padding depends on the screen's density: a ratio of 2 gives 100 - 25 = 75.
    const edge = device.isIOS ? 100 : 100 - 50 / PixelRatio.get()
    return EditionConfig.onTripMapFit ? { top: edge, bottom: edge, left: edge, right: edge } : undefined
  },

  load: (id, onTrip, onError) =>
    tripApi.getTripDetails(id, ({ trip }) => onTrip(readPassenger(trip)), onError),

  // The status is set after the spread, so it wins over a trip_status in fields. Spreading false
  // adds no key.
  step: ({ job, status, fields }, ...answers) =>
    tripApi.updateTripStatus(
      { ...fields, trip_status: status, ...(status !== STATUS_ARRIVING && { is_schedule: job.is_schedule }) },
      ...answers,
    ),

  // A metered fare of 0 is still sent, as only undefined leaves it out.
  end: ({ id, fields, meterFare, waited }, ...answers) =>
    tripApi.completeTrip(
      {
        trip_id: id,
        ...fields,
        ...(meterFare !== undefined && { trip_fare: meterFare }),
        ...(EditionConfig.waitingTimerEnabled && { waiting_timeout: waited }),
      },
      ...answers,
    ),
}
