/*
 * Checks the rental fare against sums worked out by hand. Each row of the table names what differs
 * from `usual`, and its title spells out the arithmetic. The test merges the two, builds a vehicle
 * type with fixed extra charges around them and compares the result.
 */
import { expect, test } from 'vitest'
import type { TaxEntry } from '#/config/codes/TripPricing'
import { calculateRentalFare } from './calculateRentalFare'

/**
 * Type 1 is the package that counts once, so a row with 3 units still expects 100 for it and not
 * 300.
 */
const custom = {
  fare: 100,
  package: { rental_package_type: 1, rental_package_km: 50, rental_package_hour: 4 },
}
const hourly = {
  fare: 40,
  package: { rental_package_type: 2, rental_package_km: 10, rental_package_hour: 1 },
}
/**
 * Numbers as text show that the amounts are converted before they are added or multiplied.
 */
const daily = {
  fare: '300',
  package: { rental_package_type: '3', rental_package_km: '80', rental_package_hour: '8' },
}

/**
 * The first is a percentage and the second a fixed sum: on 235 they come to 23.5 and 5.
 */
const taxes: TaxEntry[] = [
  { type: 1, value: 10 },
  { type: 2, value: 5 },
]

/**
 * With no change this gives 150: 60 km and 5 hours on a package of 50 km and 4 hours. The casts
 * widen the types, so that a row may set another package, units or taxes.
 */
const usual = {
  sold: custom as typeof custom | typeof daily,
  units: undefined as number | undefined,
  km: 60,
  hours: 5,
  multiplier: 1,
  flat: 0,
  taxes: undefined as TaxEntry[] | undefined,
  mode: 1,
  passengers: 1,
  luggage: 0,
  seats: 6,
}

const surged = { multiplier: 1.5, flat: 10 }

// A kilometre beyond the package costs 2, a minute 0.5, a fifth passenger 7, a third piece of luggage 1.25.
test.each<[string, Partial<typeof usual>, number]>([
  ['within the package: 100', { km: 50, hours: 4 }, 100],
  ['open-ended, by the hour: 3 × 40', { sold: hourly, units: 3, km: 0, hours: 0 }, 120],
  ['further and longer: 100 + 10 × 2 + 60 × 0.5', {}, 150],
  ['a custom package counts once, whatever the units', { units: 3 }, 150],
  ['unused hours do not pay for kilometres: 100 + 10 × 2', { hours: 1 }, 120],
  ['three hours: 120 + 5 × 2 + 30 × 0.5', { sold: hourly, units: 3, km: 35, hours: 3.5 }, 145],
  ['two days, all as text: 600 + 40 × 2 + 60 × 0.5', { sold: daily, units: 2, km: 200, hours: 17 }, 710],
  ['no units, so all is extra: 5 × 2 + 30 × 0.5', { sold: hourly, km: 5, hours: 0.5 }, 25],
  ['50 miles are 80.4672 km: 100 + 30.4672 × 2', { km: 80.4672, hours: 2 }, 160.9344],
  ['a surge below nothing changes nothing', { multiplier: 0.5, flat: -10 }, 150],
  ['the flat surge is not multiplied: 150 × 1.5 + 10', surged, 235],
  ['taxes on the surged fare: 235 + 23.5 + 5', { ...surged, taxes }, 263.5],
  [
    'taxes do not compound: 150 + 5 + 15 + 15',
    { taxes: [...taxes.toReversed(), { type: 1, value: 10 }] },
    185,
  ],
  ['paid online, untaxed: 263.5 + 3', { ...surged, taxes, mode: 2 }, 266.5],
  ['paid from the wallet: no charge', { mode: 3 }, 150],
  ['five passengers, untaxed: 266.5 + 7', { ...surged, taxes, mode: 2, passengers: 5 }, 273.5],
  ['no seat beyond those included: no charge', { passengers: 5, seats: 4 }, 150],
  ['four pieces of luggage: 150 + 2 × 1.25', { luggage: 4 }, 152.5],
])('%s', (_worked, given, fare) => {
  // The row is spread last, so its values replace the usual ones.
  const { sold, units, km, hours, multiplier, flat, taxes, mode, passengers, luggage, seats } = {
    ...usual,
    ...given,
  }
  // Four passengers and two pieces of luggage are included, so `seats: 4` leaves no seat to pay
  // for. The charge of 4 marked 'N' must not show up in any total, and the 3 marked 'Y' only when
  // paid online.
  const cabType = {
    capacity: 4,
    max_capacity: seats,
    vehicle_luggage_capacity: 2,
    max_luggage_capacity: 5,
    pricing: {
      package_fare: sold.fare,
      extra_charge_per_km: 2,
      extra_charge_per_min: 0.5,
      extra_charge_per_passenger: 7,
      extra_charge_per_luggage: 1.25,
      other_charges: [
        { value: 3, transaction_charge: 'Y' },
        { value: 4, transaction_charge: 'N' },
      ],
    },
  }
  // Compared to nine decimals, as sums of binary fractions need not come out exact.
  expect(
    calculateRentalFare(
      { package_interval: units },
      cabType,
      taxes,
      km,
      hours,
      multiplier,
      flat,
      mode,
      sold.package,
      passengers,
      luggage,
    ),
  ).toBeCloseTo(fare, 9)
})
