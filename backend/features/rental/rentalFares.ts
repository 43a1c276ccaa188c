/*
 * Reckons what a rental costs and tells the app the packages and their prices. fareOf charges the
 * units of the package, then the distance and time beyond what they include, then surge, and adds
 * extras, taxes, fees and tolls. A price that comes with the drive takes the place of the package
 * reckoning. The pricing route and fareOf both take their rates from pricesOf, so a change there
 * reaches both.
 */
import { surgeAt } from '../../core/areas.ts'
import { refusal, success } from '../../core/http.ts'
import type { Route } from '../../core/Route.ts'
import { SERVICE } from '../../core/services.ts'
import { typesFor } from '../../core/vehicles.ts'
import type { World } from '../../core/World.ts'
import { rounded } from '../../jobs/measures.ts'
import {
  type Drive,
  extraPrices,
  extrasOf,
  feesOf,
  ONLINE,
  type PricedRide,
  seats,
  sumOf,
  taxesOf,
  taxesOn,
} from '../../jobs/rideFares.ts'

const CUSTOM = 1

/** The packages: what one unit of each includes, and what it costs with a standard car. */
export const packages = {
  hourly: { _id: 'p1', title: 'By the hour, distance extra', type: 2, distance: 0, hours: 1, fare: 20 },
  daily: { _id: 'p2', title: 'A whole day', type: 3, distance: 100, hours: 10, fare: 150 },
  custom: { _id: 'p3', title: 'Tour of the town', type: CUSTOM, distance: 40, hours: 4, fare: 70 },
}

type Package = (typeof packages)[keyof typeof packages]

/** The factors by which vehicle types are more expensive than a standard car. */
const factors: Record<number, number> = { 2: 1.5 }

function pricesOf({ fare }: Package, vehicleType: number) {
  // The factor raises the package and both extra rates: by the hour, type 2 costs 30 instead of
  // 20, with 3 per km and 0.75 per minute. Types missing from the table count as standard.
  const factor = factors[vehicleType] ?? 1
  return { package_fare: fare * factor, extra_charge_per_km: 2 * factor, extra_charge_per_min: 0.5 * factor }
}

/** The data of a rental on which its fare depends. */
export type Priced = PricedRide & { package: Package; package_interval: number }

export type Fare = ReturnType<typeof fareOf>

/**
 * Two hourly units with a standard car, 30 km and 150 minutes cost 40 for the package, 60 for 30
 * km of which none is included, and 15 for the 30 minutes beyond 120. That makes 115 before surge,
 * extras, taxes, fees and tolls.
 */
export function fareOf(world: World, rental: Priced, { distance, minutes, tolls = 0, price }: Drive) {
  const money = (amount: number) => rounded(world, amount)
  const prices = pricesOf(rental.package, rental.vehicle_type_id)
  // A custom package is charged once as a whole, whatever package_interval says.
  const units = rental.package.type === CUSTOM ? 1 : rental.package_interval
  // A fare from a meter has no parts.
  const part = (amount: number) => (price === undefined ? money(Math.max(amount, 0)) : 0)

  const package_fare = part(prices.package_fare * units)
  // What is left unused earns nothing back: 80 km on one daily unit is 20 km under the 100
  // included, and part turns that negative amount into 0.
  const byDistance = part((distance - rental.package.distance * units) * prices.extra_charge_per_km)
  const byTime = part((minutes - rental.package.hours * units * 60) * prices.extra_charge_per_min)
  // Only the amount on top is kept here: a surge of 1.5 on 115 adds 57.5. A factor below 1 gives
  // 0, not a discount.
  const surge = part((package_fare + byDistance + byTime) * (rental.surge - 1))
  // The ?? lets a metered price of 0 stand as a price.
  const basic = price ?? package_fare + byDistance + byTime + surge
  const extras = price === undefined ? extrasOf(rental) : []
  // Taxes are worked out from basic alone, without extras, fees or tolls. trip_fare below takes in
  // the extras but no taxes, fees or tolls, while total_fare takes in all of them.
  const taxes = taxesOn(world, basic)
  const fees = feesOf(world, rental.payment_mode)
  return {
    total_fare: money(basic + sumOf(extras) + sumOf(taxes) + sumOf(fees) + tolls),
    trip_fare: money(basic + sumOf(extras)),
    price_type: rental.price_type,
    base_fare: price ?? 0,
    package_fare,
    trip_extra_km_amount: byDistance,
    trip_extra_min_amount: byTime,
    trip_extracharge_amount: 0,
    surge_multiplier: surge ? rental.surge : 0,
    surge_flat: surge,
    tolls_amount: tolls,
    tax: money(sumOf(taxes)),
    discount: 0,
    trip_commision_amount: 0,
    other_charges: [
      ...extras.map(extra => ({ ...extra, transaction_charges: 'N' })),
      ...fees.map(({ title, value }) => ({ title, value, transaction_charges: 'Y' })),
    ],
    taxes,
  }
}

/**
 * The fare is left out, since it depends on the vehicle type; the pricing route gives it.
 */
const recordOf = ({ _id, title, type, distance, hours }: Package) => ({
  _id,
  rental_package_title: title,
  rental_package_type: type,
  rental_package_km: distance,
  rental_package_hour: hours,
})

/**
 * Looks for the _id, such as 'p1', not for the key 'hourly', and gives undefined when none fits.
 */
const packageWithId = (id: unknown) => Object.values(packages).find(({ _id }) => _id === id)

const noSuchPackage = refusal('There is no such package')

export const rentalFareRoutes: Route[] = [
  {
    method: 'GET',
    path: 'v3.2/rental/packages',
    answer: () => success({ package: Object.values(packages).map(recordOf) }),
  },
  {
    method: 'GET',
    path: 'v3.2/rental/packages/:package_id',
    answer(_, { params }) {
      const found = packageWithId(params.package_id)
      return found ? success(recordOf(found)) : noSuchPackage
    },
  },
  {
    method: 'GET',
    path: 'v3.2/rental/pricing',
    needs: ['user_id', 'pickup_latitude', 'pickup_longitude', 'package_id'],
    isAboutRider: true,
    answer(world, { params }) {
      const found = packageWithId(params.package_id)
      if (!found) return noSuchPackage
      const pickup = { latitude: Number(params.pickup_latitude), longitude: Number(params.pickup_longitude) }
      // The surge goes out as a separate multiplier and is not worked into the prices. The fees
      // are those for online payment, whereas fareOf takes the rental's own payment mode.
      return success({
        cab_type_list: typesFor(SERVICE.rental).map(({ id }) => ({
          id,
          ...seats,
          pricing: { ...pricesOf(found, id), ...extraPrices, other_charges: feesOf(world, ONLINE) },
        })),
        tax_list: taxesOf(world),
        surge_price: { multiplier: surgeAt(world, pickup), flat_price: 0 },
      })
    },
  },
]
