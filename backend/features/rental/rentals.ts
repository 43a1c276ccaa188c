/*
 * Books rentals, estimates their price and shapes them for the application. bookRental merges the
 * wishes with defaults, lets the shared book create the job, and then works out the estimate from
 * a planned way. recordOf is the common form: the request to the driver and the input for the fare
 * are both built on it, so a changed field reaches them too. rentalService tells the shared job
 * code which parameters, stages and events belong to a rental. pastRental goes through the same
 * booking to make up rentals for the history.
 */
import { surgeAt } from '../../core/areas.ts'
import type { Driver } from '../../core/drivers.ts'
import { SERVICE } from '../../core/services.ts'
import type { World } from '../../core/World.ts'
import type { Recollection } from '../../jobs/history.ts'
import type { Booking, Job, Service } from '../../jobs/Job.ts'
import { driverIdOf, locationOf, paymentOf, rideStages, usualSteps } from '../../jobs/Job.ts'
import { plan } from '../../jobs/measures.ts'
import { book } from '../../jobs/offers.ts'
import type { Changeable } from '../../jobs/proposals.ts'
import type { Fare, Priced } from './rentalFares.ts'
import { fareOf, packages } from './rentalFares.ts'

/** What a rider can choose for a rental, besides the way. */
export type Wishes = {
  /**
   * A key of the packages table; recordOf and pricedOf look the entry up by it.
   */
  package: keyof typeof packages
  /** The number of hours or days. */
  units: number
  /** The rider names no destination. The server learns it at the end. */
  isOpenEnded: boolean
  /**
   * If true, the driver enters the price at the end, and the record carries price type 3 instead
   * of 1.
   */
  isMetered: boolean
  passengers: number
  luggage: number
}

export type RentalDetails = Wishes &
  Changeable & {
    /**
     * The route for changing the vehicle type names this field by the text 'vehicleType', so both
     * must keep the same name.
     */
    vehicleType: number
    /** The factor for higher demand, as it was when the rider asked. */
    surge: number
    /** Set once the rental is over. */
    fare?: Fare
  }

export type Rental = Job<RentalDetails>

const PRICED_BY = { package: 1, meter: 3 }

/** The rental in the form in which the application reads it. */
export function recordOf(rental: Rental) {
  const { id, status, booking, details } = rental
  const { _id, type } = packages[details.package]
  // The due time is divided by 1000 and rounded down, so 5999 becomes 5. The destination of an
  // open-ended rental goes out as empty texts, whatever the booking holds.
  return {
    trip_id: id,
    trip_number: id,
    status,
    trip_type: SERVICE.rental,
    driver_id: driverIdOf(rental),
    user_id: booking.rider.user.id,
    additional_passenger_info: '',
    is_schedule: booking.isScheduled ? 1 : 0,
    is_manual: 0,
    request_time: Math.floor(rental.due / 1000),
    locations: {
      pickup_location: locationOf(booking.pickup),
      dropoff_location: details.isOpenEnded
        ? { latitude: '', longitude: '', address: '' }
        : locationOf(booking.dropoff),
    },
    vehicle_type_id: details.vehicleType,
    price_type: PRICED_BY[details.isMetered ? 'meter' : 'package'],
    package_id: _id,
    package_type: type,
    package_interval: details.units,
    no_of_passenger: details.passengers,
    trip_luggage: details.luggage,
    notes: booking.notes,
    ...paymentOf(rental),
    est_fare: details.estimate,
  }
}

function requestOf(rental: Rental) {
  // The two ids move out of the trip to the top level, and est_fare is taken out because a request
  // calls it estimated_fare.
  const { driver_id, user_id, est_fare, ...trip } = recordOf(rental)
  return {
    driver_id,
    user_id,
    request_time_out: rental.booking.timeOut,
    trip: { ...trip, estimated_fare: est_fare },
  }
}

export const rentalService: Service<RentalDetails> = {
  type: SERVICE.rental,
  idParams: ['trip_id'],
  statusParam: 'trip_status',
  stages: rideStages,
  steps: usualSteps,
  events: {
    request: 'RTonNewRequest',
    cancelledByRider: 'RTonUserCancel',
    cancelledByAdmin: 'RTonAdminCancel',
  },
  naming: ({ id }) => ({ trip_id: id }),
  requestOf,
}

/**
 * Adds what the record lacks for pricing: the whole package entry and the surge kept since
 * booking. Estimate and final fare both use it, so they reckon with the same surge.
 */
export const pricedOf = (rental: Rental): Priced => ({
  ...recordOf(rental),
  package: packages[rental.details.package],
  surge: rental.details.surge,
})

/**
 * Wishes follow the defaults and replace them; a rental without wishes is hourly, for one unit and
 * one passenger. The estimate starts at 0 because pricing needs the finished job, and it is filled
 * in afterwards.
 */
export function bookRental(
  world: World,
  driver: Driver,
  booking: Booking,
  wishes: Partial<Wishes> = {},
): Rental {
  // The server does not know of any stops on the way of a rental.
  const rental = book<RentalDetails>(
    world,
    rentalService,
    driver,
    { ...booking, stops: [] },
    {
      package: 'hourly',
      units: 1,
      isOpenEnded: false,
      isMetered: false,
      passengers: 1,
      luggage: 0,
      ...wishes,
      vehicleType: 1,
      surge: surgeAt(world, booking.pickup),
      estimate: 0,
    },
  )
  // An open-ended rental has no destination to plan for, so plan receives no stops and the
  // booking's dropoff does not influence the estimate.
  const way = plan(world, wishes.isOpenEnded ? [] : [booking.pickup, booking.dropoff])
  rental.details.estimate = fareOf(world, pricedOf(rental), way).total_fare
  return rental
}

export const pastRental: Recollection = {
  share: 1,
  book(world, driver, booking, pick) {
    const rental = bookRental(world, driver, booking)
    return {
      job: rental,
      // One ride object feeds both the fare and the returned takings, so distance, minutes and
      // amount agree with each other.
      end() {
        const ride = { distance: pick([6.5, 8.2, 11.4, 14.9]), minutes: pick([32, 36, 41]) }
        rental.details.fare = fareOf(world, pricedOf(rental), ride)
        return { ...ride, amount: rental.details.fare.total_fare }
      },
    }
  },
}
