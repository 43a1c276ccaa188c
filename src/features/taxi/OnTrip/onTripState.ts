import type { TripRecord } from '#/app/core/records/taxi'
import { store } from '#/app/core/store/store'
import { isSameId } from '#/base/ids'
import { PRICE_CALCULATION_TYPE_AUTO, TRIP_TYPE_NORMAL } from '#/config/codes/Constants'
import { companyUnit } from '#/config/utils/distances'
import { noRoad, type Road } from '#/features/jobs/OnTrip/createRoad'
import type { createScreenState } from '#/features/jobs/OnTrip/createScreenState'
import type { FareResult } from '#/live/fare/FareCalculator'

/** What the taxi's on-trip screen shows beside what the store holds. */
export type OnTripState = Road & {
  /** As it was last loaded, or moved on by the driver himself. */
  trip: TripRecord
  /** The trip or its rider is still on the way. */
  loading: boolean
  /** A change of status is. */
  showProgress: boolean
  showMeterPopup: boolean
  showGrayOutView: boolean
  vehicleType: string
  userRatings?: number
  userTripsCount?: number
  /** The running fare. */
  pricingOnTrip?: FareResult
  /** The toll as the driver types it. */
  tolls: string
}

export type OnTripScreen = ReturnType<typeof createScreenState<OnTripState>>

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

export const firstOnTripState: OnTripState = {
  ...noRoad,
  trip: unknownTrip,
  loading: true,
  showProgress: false,
  showMeterPopup: false,
  showGrayOutView: false,
  vehicleType: '',
  tolls: '0',
}

/** The road that the phone has recorded for a trip. */
export const pathOf = ({ id }: TripRecord) =>
  store.getState().trip.tripPath.find(({ trip_id }) => isSameId(trip_id, id))

/** Time and distance of a street pickup, which has no road to follow, since the phone began to measure them. */
export function measuredRoad(trip: TripRecord, startedAt: number): Pick<Road, 'distance' | 'time'> {
  const driven = pathOf(trip)?.distance ?? 0
  return {
    distance: driven * companyUnit().metres,
    time: Math.trunc((Date.now() - startedAt) / 60_000),
  }
}
