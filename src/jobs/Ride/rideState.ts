import { PRICE_CALCULATION_TYPE_AUTO, TRIP_TYPE_NORMAL } from '#/config/codes/Constants'
import type { TripRecord } from '#/core/records/taxi'
import { firstJobState, type JobState } from '#/jobs/OnTrip/jobState'

/** What the on-trip screen of a taxi or a rental shows in addition to what is in the store. */
export type RideState = JobState<TripRecord> & {
  /** The rider's record has been asked for, and has not come yet. */
  isRiderAwaited: boolean
  vehicleType: string
  userRatings?: number
  userTripsCount?: number
}

/** The part of a screen's state that every ride has. A service may keep more in it. */
export type RideScreen = { read(): RideState; write(change: Partial<RideState>): void }

const unknownTrip: TripRecord = {
  trip_status: -1,
  pickup_latitude: '0',
  pickup_longitude: '0',
  dropoff_latitude: '0',
  dropoff_longitude: '0',
  id: '',
  driver_id: '',
  user_id: '',
  user: { first_name: '', last_name: '' },
  trip_type: TRIP_TYPE_NORMAL,
  is_manual: false,
  price_type: PRICE_CALCULATION_TYPE_AUTO,
  way_points: [],
  trip_number: 0,
}

export const firstRideState: RideState = {
  ...firstJobState(unknownTrip),
  isRiderAwaited: false,
  vehicleType: '',
}
