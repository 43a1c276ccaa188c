/*
 * Connects the HTTP calls of a driver's application to rental jobs. The route table pairs a path
 * with a handler, and most handlers pass through forJobOf, which ties them to the rental service
 * and lets them work on one rental. Ending is the step that stores the fare in the rental's
 * details; the fare and view answers read it from there, while history rows take their amount from
 * the takings. Before the end, the fare call refuses and the view shows a total of 0. Rows and
 * replies are built on recordOf, so a change there shows up in several calls.
 */
import { refusal, success } from '../../core/http.ts'
import type { Route } from '../../core/Route.ts'
import { vehicleTypeTitle } from '../../core/vehicles.ts'
import type { JobAnswer } from '../../jobs/answers.ts'
import { acknowledge, addingToll, ending, forJobOf, takeStep } from '../../jobs/answers.ts'
import { complete, minutesOf, tollsOf } from '../../jobs/ledger.ts'
import { listing, openJobs, pastJobs, scheduledJobs } from '../../jobs/lists.ts'
import { keepingPath, pathPicture, pictureOf } from '../../jobs/pathPictures.ts'
import { type Changeable, proposing } from '../../jobs/proposals.ts'
import { listTaxes } from '../../jobs/rideFares.ts'
import { fareOf } from './rentalFares.ts'
import type { Rental, RentalDetails } from './rentals.ts'
import { pricedOf, recordOf, rentalService } from './rentals.ts'

/**
 * Binds a handler to the rental service, so the routes below need not name the service each time.
 */
const forRental = (answer: JobAnswer<RentalDetails>) => forJobOf(rentalService, answer)

/**
 * The meter is checked before anything is written, so a refusal leaves the rental as it was. The
 * fare must be stored before the rental is completed, because the amount handed to complete is
 * read from it.
 */
const end = ending<RentalDetails>((rental, params, world) => {
  const { details, booking } = rental
  // Only a metered rental takes its price from the driver. If trip_fare is missing there, Number
  // gives NaN and the next line refuses; an unmetered rental has undefined here, which
  // Number.isNaN lets pass.
  const price = details.isMetered ? Number(params.trip_fare) : undefined
  if (Number.isNaN(price)) return refusal('What does the meter say?')
  // A distance that is no number turns into 0 instead of spoiling the sums with NaN.
  const distance = Number(params.distance) || 0
  details.fare = fareOf(world, pricedOf(rental), {
    distance,
    minutes: minutesOf(rental),
    tolls: tollsOf(rental),
    price,
  })
  // Only an open-ended rental learns its destination here. One that was booked with a destination
  // keeps it, even though the call always brings coordinates.
  if (details.isOpenEnded)
    booking.dropoff = {
      latitude: Number(params.dropoff_latitude),
      longitude: Number(params.dropoff_longitude),
    }
  // This has to follow the block above, which still needs the old value. As long as the flag is
  // true, recordOf sends an empty destination; from here on it shows the one just stored.
  details.isOpenEnded = false
  complete(world, rental, { amount: details.fare.total_fare, distance })
  return success({ trip_id: rental.id })
})

/**
 * Serves the GET call and is also handed to addingToll, so both use one form of the list.
 */
const listTolls: JobAnswer<RentalDetails> = ({ tolls }) =>
  success({ added_tolls: tolls.map(({ time, amount }) => ({ date_time: time, amount })) })

/** The row of a rental in a list. */
function rowOf(rental: Rental) {
  // The fields taken out here come back below under the names that a list uses, and the locations
  // shrink to two addresses. The remaining fields pass through unchanged.
  const { trip_id, locations, request_time, est_fare, ...record } = recordOf(rental)
  return {
    ...record,
    id: trip_id,
    passenger_details: { id: record.user_id },
    pickup_location: locations.pickup_location.address,
    dropoff_location: locations.dropoff_location.address,
    trip_request_time: request_time,
    trip_fare: est_fare,
  }
}

/** The row of a past rental. A cancelled one has cost nothing. */
const pastRowOf = (rental: Rental) => ({ ...rowOf(rental), trip_fare: rental.takings?.amount ?? 0 })

const view: JobAnswer<RentalDetails> = (rental, _params, _world, request) => {
  const { fare, vehicleType } = rental.details
  // The 0 stands before the spread so that a stored fare replaces it. Without a fare the spread
  // adds nothing, and the renamed fields below it are undefined.
  return success({
    trip: { ...recordOf(rental), image: pictureOf(rental, request) },
    fare_details: {
      total_fare: 0,
      ...fare,
      gross_trip_fare: fare?.trip_fare,
      tax_amount: fare?.tax,
      company_commission: fare?.trip_commision_amount,
      trip_duration: rental.takings?.minutes ?? 0,
      trip_distance: rental.takings?.distance ?? 0,
    },
    vehicle_type: { vehicle_type_title: vehicleTypeTitle(vehicleType) },
  })
}

/**
 * These beginnings are spread first in a route, so a field written after them wins. The const
 * assertion keeps the method a literal such as 'GET' instead of widening it to string.
 */
const ask = { method: 'GET', needs: ['trip_id'] } as const
const list = { method: 'GET', needs: ['user_id'] } as const
/**
 * Posts and puts differ in what they need, so each route below states its own list.
 */
const post = { method: 'POST' } as const
const put = { method: 'PUT' } as const

/** The calls with which a driver handles a rental, from the lists to the receipt. */
export const rentalRoutes: Route[] = [
  { ...ask, path: 'v3.2/rental/:trip_id', answer: forRental(rental => success({ trip: recordOf(rental) })) },
  {
    ...put,
    path: 'v3.2/rental/:trip_id',
    needs: ['trip_status', 'driver_id'],
    isAboutRider: true,
    answer: forRental(takeStep),
  },
  {
    ...post,
    path: 'v3.2/rental/driver_acknowledge',
    needs: ['driver_id', 'trip_id'],
    answer: forRental(acknowledge),
  },
  {
    ...post,
    path: 'v3.2/rental/end',
    needs: ['driver_id', 'distance', 'dropoff_latitude', 'dropoff_longitude', 'trip_id'],
    answer: forRental(end),
  },
  {
    ...post,
    path: 'v3.2/rental/trip_image',
    needs: ['trip_path', 'trip_id'],
    answer: forRental(keepingPath('trip_path')),
  },
  { ...ask, path: 'v3.2/rental/trip_image', answer: forRental(pathPicture) },
  {
    ...ask,
    path: 'v3.2/rental/fare',
    answer: forRental(({ details: { fare } }) => (fare ? success(fare) : refusal('This trip is not over'))),
  },
  { ...ask, path: 'v3.2/rental/tax/:trip_id', answer: forRental(listTaxes) },
  {
    ...post,
    path: 'v3.2/rental/tolls',
    needs: ['trip_id', 'driver_id', 'amount', 'latitude', 'longitude'],
    answer: forRental(addingToll('amount', listTolls)),
  },
  { ...ask, path: 'v3.2/rental/tolls', answer: forRental(listTolls) },
  {
    ...put,
    path: 'v3.2/rental/vehicletype/:trip_id',
    needs: ['user_id', 'vehicle_type_id', 'est_fare'],
    answer: forJobOf<Changeable>(
      rentalService,
      proposing({
        detail: 'vehicleType',
        param: 'vehicle_type_id',
        agreed: 'r_vehicletype_change',
        declined: 'RCancelVehicleTypeChange',
      }),
    ),
  },
  {
    ...list,
    path: 'v3.2/rental/upcoming',
    answer: listing(rentalService, openJobs, 'broadcast_trips', rowOf),
  },
  {
    ...list,
    path: 'v3.2/rental/scheduled',
    takesNoMore: true,
    answer: listing(rentalService, scheduledJobs, 'upcoming', rowOf),
  },
  { ...list, path: 'v3.2/rental/history', answer: listing(rentalService, pastJobs, 'history', pastRowOf) },
  { ...ask, path: 'v3.2/rental/view', answer: forRental(view) },
]
