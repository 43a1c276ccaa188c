/*
 * Connects a driver's calls about a taxi trip with the functions that answer them. Each route goes
 * through `forJobOf`, which finds the trip and refuses one that is unknown or belongs to another
 * driver, so the answers can rely on having the caller's own trip. Only the end of a trip is
 * worked out here: the reported figures become a ride, the ride gets a fare, and `complete`
 * receives the amount. The fare stays in the trip's details, and the fare route refuses until it
 * is there.
 */
import type { ApiRequest } from '../../core/http.ts'
import { refusal, success } from '../../core/http.ts'
import type { Route } from '../../core/Route.ts'
import type { JobAnswer } from '../../jobs/answers.ts'
import { acknowledge, addingToll, ending, forJobOf, takeStep } from '../../jobs/answers.ts'
import { complete, minutesOf, tollsOf } from '../../jobs/ledger.ts'
import { keepingPath, pathPicture } from '../../jobs/pathPictures.ts'
import { type Changeable, proposing } from '../../jobs/proposals.ts'
import { listTaxes } from '../../jobs/rideFares.ts'
import type { Ride } from './taxiFares.ts'
import { fareOf, placeIn } from './taxiFares.ts'
import type { Trip, TripDetails } from './trips.ts'
import { pricedOf, recordOf, taxiService } from './trips.ts'

/**
 * The service looks for `trip_id` first and then for `trip_request_id`, so the toll routes can
 * name the trip by the latter.
 */
const forTrip = (answer: JobAnswer<TripDetails>) => forJobOf(taxiService, answer)

/**
 * Chooses the figures on which the fare is based. A fixed price uses the planned way, so a detour
 * that the driver reports does not change it.
 */
function rideOf(trip: Trip, { distance, trip_fare }: ApiRequest['params']): Ride {
  const { price, plan } = trip.details
  if (price === 'fixed price') return plan
  // A missing or unreadable meter value becomes NaN, which `end` refuses. For other price types it
  // stays undefined.
  const metered = price === 'meter' ? Number(trip_fare) : undefined
  return { distance: Number(distance) || 0, minutes: minutesOf(trip), price: metered }
}

/**
 * `ending` calls this only for a trip that has started and has no takings yet, so a repeated call
 * does not price it again.
 */
const end = ending<TripDetails>((trip, params, world) => {
  const ride = rideOf(trip, params)
  // `Number.isNaN` lets undefined pass. The global `isNaN` would refuse each trip that is priced
  // without a meter.
  if (Number.isNaN(ride.price)) return refusal('What does the meter say?')
  // A `waiting_timeout` of 90 counts as 1.5, and a missing one as 0.
  const waited = Number(params.waiting_timeout ?? 0) / 60
  const fare = fareOf(world, pricedOf(trip), { ...ride, waited, tolls: tollsOf(trip) })
  trip.details.fare = fare
  // Only a trip started on the street takes its destination from this call. If the call holds no
  // usable place, the booked one stays.
  if (trip.details.isManual) trip.booking.dropoff = placeIn(params, 'dropoff') ?? trip.booking.dropoff
  complete(world, trip, { amount: fare.trip_final_amount, distance: ride.distance })
  return success({ trip_id: trip.id })
})

/**
 * Also answers after a toll is added, so that reply already contains the new toll.
 */
const listTolls: JobAnswer<TripDetails> = ({ tolls }) =>
  success({ tolls: tolls.map(({ time, amount }) => ({ created_date: time, trip_tolls_amount: amount })) })

const ask = { method: 'GET' } as const
const post = { method: 'POST' } as const
const put = { method: 'PUT' } as const

/** The calls with which a driver handles a taxi trip, from the request to the fare. */
export const tripRoutes: Route[] = [
  { ...ask, path: 'v3.2/trip/:trip_id', answer: forTrip(trip => success({ trip: recordOf(trip) })) },
  {
    ...put,
    path: 'v3.2/trip/:trip_id',
    needs: ['trip_status', 'driver_id'],
    isAboutRider: true,
    answer: forTrip(takeStep),
  },
  {
    ...post,
    path: 'v3.2/trip/driver_acknowledge',
    needs: ['driver_id', 'trip_id'],
    answer: forTrip(acknowledge),
  },
  {
    ...post,
    path: 'v3.2/trip/end',
    needs: ['driver_id', 'distance', 'dropoff_location', 'dropoff_latitude', 'dropoff_longitude', 'trip_id'],
    answer: forTrip(end),
  },
  {
    ...post,
    path: 'v3.2/trip/trip_image',
    needs: ['trip_type', 'trip_path', 'trip_id'],
    answer: forTrip(keepingPath('trip_path')),
  },
  { ...ask, path: 'v3.2/trip/trip_image', needs: ['trip_id'], answer: forTrip(pathPicture) },
  {
    ...ask,
    path: 'v3.2/trip/fare',
    needs: ['trip_id'],
    answer: forTrip(({ details: { fare } }) => (fare ? success({ fare }) : refusal('This trip is not over'))),
  },
  {
    ...ask,
    path: 'v3.2/trip/tax/:trip_id',
    answer: forTrip(listTaxes),
  },
  {
    ...post,
    path: 'v3.2/trip/tolls',
    needs: ['trip_request_id', 'driver_id', 'trip_tolls_amount', 'tolls_latitude', 'tolls_longitude'],
    answer: forTrip(addingToll('trip_tolls_amount', listTolls)),
  },
  { ...ask, path: 'v3.2/trip/tolls', needs: ['trip_request_id'], answer: forTrip(listTolls) },
  {
    ...put,
    path: 'v3.2/trip/vehicletype/:trip_id',
    needs: ['user_id', 'vehicle_type_id', 'est_fare'],
    answer: forJobOf<Changeable>(
      taxiService,
      proposing({
        detail: 'vehicleType',
        param: 'vehicle_type_id',
        agreed: 'vehicletype_change',
        declined: 'CancelVehicleTypeChange',
      }),
    ),
  },
  {
    ...put,
    path: 'v3.2/trip/luggage/:trip_id',
    needs: ['user_id', 'trip_luggage', 'est_fare'],
    answer: forJobOf<Changeable>(
      taxiService,
      proposing({
        detail: 'luggage',
        param: 'trip_luggage',
        agreed: 'luggage_change',
        declined: 'CancelLuggageChange',
      }),
    ),
  },
]
