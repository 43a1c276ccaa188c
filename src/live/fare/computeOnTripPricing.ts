import { PRICE_TYPE_CHART_PRICE, PRICE_TYPE_PER_KM_FOR_CHART_PRICE } from '#/config/codes/Constants'
import type { FareResult, TaxEntry, TripPricing } from '#/config/codes/TripPricing'
import type { JobRecord } from '#/core/records/job'
import { FareCalculator } from './FareCalculator'
import { toNumber } from './fareParts'

/** The price of the trip up to now. `distance` is in the company's unit. */
export function computeOnTripPricing(
  trip: TripPricing,
  taxes: readonly TaxEntry[] | undefined,
  distance: number,
  minutes: number,
  { payment_mode, no_of_passenger, trip_luggage }: JobRecord,
): FareResult {
  const { pricing, surge_price, final_fare, zone_price_applied } = trip
  const surge = [surge_price?.multiplier, surge_price?.flat_price] as const
  const booking = [payment_mode, no_of_passenger, trip_luggage] as const
  if (toNumber(pricing?.pricing_schema) !== PRICE_TYPE_CHART_PRICE)
    return FareCalculator.calculateTaxiFare(trip, taxes, distance, minutes, ...surge, ...booking)

  const ranges = pricing?.meter_range
  const isByUnit = toNumber(pricing?.meter_calculation_type) === PRICE_TYPE_PER_KM_FOR_CHART_PRICE
  if (zone_price_applied === 'Y' || isByUnit)
    return FareCalculator.calculateFareForMeterPrice(
      trip,
      taxes,
      distance,
      minutes,
      ...surge,
      ranges,
      false,
      ...booking,
    )
  return { ...final_fare, amount: toNumber(ranges?.[0] ? ranges[0].value : pricing?.minimum_fare) }
}
