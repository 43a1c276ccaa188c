/*
 * Describes the state of the taxi's on-trip screen and the values it starts with. The state common
 * to all jobs is extended by what is looked up about the rider and the vehicle.
 */
import type { TripRecord } from '#/app/core/records/taxi'
import { PRICE_CALCULATION_TYPE_AUTO, TRIP_TYPE_NORMAL } from '#/config/codes/Constants'
import type { createScreenState } from '#/features/jobs/OnTrip/createScreenState'
import { firstJobState, type JobState } from '#/features/jobs/OnTrip/jobState'
import type { FareResult } from '#/live/fare/FareCalculator'

/** What the taxi's on-trip screen shows beside what the store holds. */
export type OnTripState = JobState<TripRecord> & {
  /** The rider's record is on the way. */
  isRiderAwaited: boolean
  vehicleType: string
  userRatings?: number
  userTripsCount?: number
  /** The running fare. */
  pricingOnTrip?: FareResult
}

export type OnTripScreen = ReturnType<typeof createScreenState<OnTripState>>

/**
 * A complete record for the start, so that its fields can be read before a trip is known. The id
 * is empty and the status is -1.
 */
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

/**
 * Ratings, trip count and fare are left out and stay undefined until written.
 */
export const firstOnTripState: OnTripState = {
  ...firstJobState(unknownTrip),
  isRiderAwaited: false,
  vehicleType: '',
}
