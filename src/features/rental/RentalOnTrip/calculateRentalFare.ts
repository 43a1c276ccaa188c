import { RENTAL_FARE_TYPE_CUSTOM } from '#/config/codes/Constants'
import { PAYMENT_ONLINE_PAYMENT } from '#/config/codes/paymentCodes'
import type { Numeric, TaxEntry, TripPricing } from '#/config/codes/TripPricing'
import type { RentalPackage, RentalRecord } from '#/core/records/rental'
import { read, sumOf, taxesOn } from '#/live/fare/fareParts'

type Given = Numeric | undefined

/**
 * How many passengers or pieces of luggage the price does not include. They count only if the vehicle has room for more
 * than the price includes.
 */
const beyond = (count: Given, included: Given, most: Given) =>
  included != null && read(most) > read(included) ? Math.max(read(count) - read(included), 0) : 0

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
  const units =
    read(rentalPackage.rental_package_type) === RENTAL_FARE_TYPE_CUSTOM ? 1 : read(trip.package_interval)
  const extraKilometres = Math.max(kilometres - read(rentalPackage.rental_package_km) * units, 0)
  const extraMinutes = 60 * Math.max(hours - read(rentalPackage.rental_package_hour) * units, 0)
  const packageFare =
    read(pricing.package_fare) * units +
    extraKilometres * read(pricing.extra_charge_per_km) +
    extraMinutes * read(pricing.extra_charge_per_min)
  const fare = packageFare * Math.max(read(multiplier), 1) + Math.max(read(flatPrice), 0)

  const isOnline = read(paymentMode) === PAYMENT_ONLINE_PAYMENT
  return (
    fare +
    sumOf(taxesOn(fare, taxes)) +
    (isOnline ? sumOf(pricing.other_charges?.filter(charge => charge.transaction_charge === 'Y')) : 0) +
    beyond(passengers, cabType.capacity, cabType.max_capacity) * read(pricing.extra_charge_per_passenger) +
    beyond(luggage, cabType.vehicle_luggage_capacity, cabType.max_luggage_capacity) *
      read(pricing.extra_charge_per_luggage)
  )
}
