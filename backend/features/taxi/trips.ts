import { surgeAt } from '../../core/areas.ts'
import type { Driver } from '../../core/drivers.ts'
import { SERVICE } from '../../core/services.ts'
import type { World } from '../../core/World.ts'
import type { Recollection } from '../../jobs/history.ts'
import type { Booking, Job, Service } from '../../jobs/Job.ts'
import { addressAt, driverIdOf, locationOf, paymentOf, rideStages, usualSteps } from '../../jobs/Job.ts'
import { plan } from '../../jobs/measures.ts'
import { book } from '../../jobs/offers.ts'
import type { Changeable } from '../../jobs/proposals.ts'
import type { Fare, Priced, Ride } from './taxiFares.ts'
import { fareOf, PRICED_BY } from './taxiFares.ts'

/** What a rider can choose for a taxi trip, besides the way. */
export type Wishes = {
  price: keyof typeof PRICED_BY
  vehicleType: number
  passengers: number
  luggage: number
  /** Subtracted from the fare. */
  promo: number
}

export type TripDetails = Wishes &
  Changeable & {
    /** The factor for higher demand, as it was when the rider asked. */
    surge: number
    /** The planned way, on which a fixed price is based. */
    plan: Ride
    /** The driver has started the trip himself, on the street. The server learns its destination only at the end. */
    isManual?: true
    /** Set once the trip is over. */
    fare?: Fare
  }

export type Trip = Job<TripDetails>

/** The trip in the form in which the application reads it. */
export function recordOf(trip: Trip) {
  const { id, status, booking, details } = trip
  const { rider, pickup, stops, dropoff } = booking
  return {
    id,
    trip_number: id,
    trip_status: status,
    trip_type: SERVICE.taxi,
    driver_id: driverIdOf(trip),
    user_id: rider.user.id,
    requested_by: rider.user.id,
    additional_passenger_info: '',
    is_schedule: booking.isScheduled ? 1 : 0,
    trip_request_time: new Date(trip.due).toISOString(),
    pickup_location: addressAt(pickup),
    pickup_latitude: pickup.latitude,
    pickup_longitude: pickup.longitude,
    dropoff_location: addressAt(dropoff),
    dropoff_latitude: dropoff.latitude,
    dropoff_longitude: dropoff.longitude,
    ...(details.isManual &&
      !trip.takings && { dropoff_location: '', dropoff_latitude: '', dropoff_longitude: '' }),
    is_manual: details.isManual ? 1 : 0,
    way_points: stops.map(locationOf),
    vehicle_type_id: details.vehicleType,
    price_type: PRICED_BY[details.price],
    no_of_passenger: details.passengers,
    trip_luggage: details.luggage,
    trip_notes: booking.notes,
    ...paymentOf(trip),
    est_trip_amount: details.estimate,
  }
}

function requestOf(trip: Trip) {
  const record = recordOf(trip)
  const { pickup, dropoff, timeOut } = trip.booking
  return {
    driver_id: record.driver_id,
    user_id: record.user_id,
    request_time_out: timeOut,
    trip: {
      trip_id: record.id,
      trip_number: record.trip_number,
      status: record.trip_status,
      is_schedule: record.is_schedule,
      vehicle_type_id: record.vehicle_type_id,
      no_of_passenger: record.no_of_passenger,
      trip_luggage: record.trip_luggage,
      notes: record.trip_notes,
      ...paymentOf(trip),
      estimated_fare: record.est_trip_amount,
      locations: {
        pickup_location: locationOf(pickup),
        dropoff_location: locationOf(dropoff),
        way_points: record.way_points,
      },
    },
  }
}

export const taxiService: Service<TripDetails> = {
  type: SERVICE.taxi,
  idParams: ['trip_id', 'trip_request_id'],
  statusParam: 'trip_status',
  stages: rideStages,
  steps: usualSteps,
  events: {
    request: 'onNewRequest',
    cancelledByRider: 'onUserCancel',
    cancelledByAdmin: 'onAdminCancel',
    broadcast: 'onBroadcastRequest',
  },
  naming: ({ id }) => ({ trip_id: id }),
  requestOf,
}

/** The data of a trip on which its fare depends. */
export const pricedOf = (trip: Trip): Priced => ({
  ...recordOf(trip),
  promo: trip.details.promo,
  surge: trip.details.surge,
})

/** Calculates the price for the way as it is now. */
export function estimate(world: World, trip: Trip): void {
  const { pickup, stops, dropoff } = trip.booking
  trip.details.plan = plan(world, [pickup, ...stops, dropoff])
  trip.details.estimate = fareOf(world, pricedOf(trip), trip.details.plan).trip_final_amount
}

export function bookTrip(world: World, driver: Driver, booking: Booking, wishes: Partial<Wishes> = {}): Trip {
  const trip = book(world, taxiService, driver, booking, {
    price: 'distance and time',
    vehicleType: 1,
    passengers: 1,
    luggage: 0,
    promo: 0,
    ...wishes,
    surge: surgeAt(world, booking.pickup),
    plan: { distance: 0, minutes: 0 },
    estimate: 0,
  })
  estimate(world, trip)
  return trip
}

export const pastTrip: Recollection = {
  share: 6,
  book(world, driver, booking, pick) {
    const trip = bookTrip(world, driver, booking, { vehicleType: pick([1, 1, 1, 2]) })
    const { details } = trip
    return {
      job: trip,
      end() {
        details.fare = fareOf(world, pricedOf(trip), details.plan)
        return { ...details.plan, amount: details.fare.trip_final_amount }
      },
    }
  },
}
