import type { Charge, Numeric } from './TripPricing'

/** The fare of a finished taxi trip, as the server has calculated it. */
export type TripFare = {
  /** The whole amount that the rider pays. */
  trip_final_amount?: Numeric
  /** Before tolls, taxes and discounts. */
  trip_amount?: Numeric
  base_fare?: Numeric
  minimum_fare?: Numeric
  distance_fare?: Numeric
  time_fare?: Numeric
  trip_wait_time_amount?: Numeric
  trip_extracharge_amount?: Numeric
  surge_fare?: Numeric
  trip_tolls_amount?: Numeric
  trip_tax_amount?: Numeric
  discount?: Numeric
  promocode_discount?: Numeric
  addition_discount_amount?: Numeric
  /** The booking fee. */
  trip_commision_amount?: Numeric
  /** One of the codes `PRICE_CALCULATION_TYPE_…`. */
  calculation_method?: Numeric
  transaction_charges_amount?: Numeric
  other_charges?: readonly Charge[]
  trip_distance?: Numeric
  trip_time?: Numeric
  charge_per_kilometer?: Numeric
  ride_time_charge?: Numeric
}
