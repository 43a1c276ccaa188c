/*
 * Works out the expected price of a rental from its arguments alone, with no request and no state.
 * The package and what goes beyond it are added up first, and the surge applies to that sum. Taxes
 * are taken on the surged fare. The online charges and those for passengers and luggage come last,
 * so neither surge nor tax touches them.
 */
import { RENTAL_FARE_TYPE_CUSTOM } from '#/config/codes/Constants'
import { PAYMENT_ONLINE_PAYMENT } from '#/config/codes/paymentCodes'
import type { Numeric, TaxEntry, TripPricing } from '#/config/codes/TripPricing'
import type { RentalPackage, RentalRecord } from '#/core/records/rental'
import { sumOf, taxesOn, toNumber } from '#/live/fare/fareParts'

type Given = Numeric | undefined

/**
 * How many passengers or pieces of luggage the price does not include. They count only if the vehicle has room for more
 * than the price includes.
 */
const beyond = (count: Given, included: Given, most: Given) =>
  included != null && toNumber(most) > toNumber(included)
    ? Math.max(toNumber(count) - toNumber(included), 0)
    : 0

/** What a rental is expected to cost with one type of vehicle, not rounded. */
export function calculateRentalFare(
  trip: Pick<RentalRecord, 'package_interval'>,
  cabType: TripPricing,
  taxes: readonly TaxEntry[] | undefined,
  kilometres: number,
  hours: number,
  multiplier: Given,
  flatPrice: Given,
  paymentMode: Given,
  rentalPackage: Omit<RentalPackage, '_id'>,
  passengers: Given,
  luggage: Given,
): number {
  const { pricing = {} } = cabType
  // Units multiply both the price and what it includes: 3 units of 10 km and 1 hour cover 30 km
  // and 3 hours. With 0 units nothing is included and all of the way is extra.
  const units =
    toNumber(rentalPackage.rental_package_type) === RENTAL_FARE_TYPE_CUSTOM
      ? 1
      : toNumber(trip.package_interval)
  // Distance and time are cut off at 0 separately, so unused hours do not make up for extra
  // kilometres.
  const extraKilometres = Math.max(kilometres - toNumber(rentalPackage.rental_package_km) * units, 0)
  const extraMinutes = 60 * Math.max(hours - toNumber(rentalPackage.rental_package_hour) * units, 0)
  const packageFare =
    toNumber(pricing.package_fare) * units +
    extraKilometres * toNumber(pricing.extra_charge_per_km) +
    extraMinutes * toNumber(pricing.extra_charge_per_min)
  // A multiplier below 1 counts as 1 and a negative flat price as 0, so a surge cannot lower the
  // fare. For 150, 1.5 and 10 this gives 235.
  const fare = packageFare * Math.max(toNumber(multiplier), 1) + Math.max(toNumber(flatPrice), 0)

  const isOnline = toNumber(paymentMode) === PAYMENT_ONLINE_PAYMENT
  return (
    fare +
    sumOf(taxesOn(fare, taxes)) +
    (isOnline ? sumOf(pricing.other_charges?.filter(charge => charge.transaction_charge === 'Y')) : 0) +
    beyond(passengers, cabType.capacity, cabType.max_capacity) *
      toNumber(pricing.extra_charge_per_passenger) +
    beyond(luggage, cabType.vehicle_luggage_capacity, cabType.max_luggage_capacity) *
      toNumber(pricing.extra_charge_per_luggage)
  )
}
