/** An amount, a distance or a code. The server sends some of them as text. */
export type Numeric = number | string

export type Charge = {
  title?: string
  value?: Numeric
  /** "Y" if the charge applies only to online payments. */
  transaction_charge?: string
}

/** `type` 1 is a percentage of the fare, any other a fixed amount. */
export type TaxEntry = { title?: string; type?: Numeric; value?: Numeric }

/** The fare as the server sends it. It has more fields than are named here, and all of them are passed on. */
export type FinalFare = {
  amount?: Numeric
  distance_fare?: Numeric
  time_fare?: Numeric
  surge_fare?: Numeric
  booking_fee?: Numeric
  tax_amount?: Numeric
  discount?: Numeric
  other_charges?: readonly Charge[]
}

/**
 * The price of each unit of distance from number `min` to number `max`. The first unit of the trip has number 1.
 * Without `max`, the price applies to the end of the trip.
 */
export type DistanceRange = { min?: Numeric; max?: Numeric; value?: Numeric }

/** The prices for the start, the distance and the time. */
type Price = {
  /** A code. The same number means something else in `zone_price_model` than in `pricing`. */
  calculation_method?: Numeric
  base_fare?: Numeric
  minimum_fare?: Numeric
  /** The distance that the base fare includes. */
  base_km?: Numeric
  charge_per_kilometer?: Numeric
  /** Per minute. */
  ride_time_charge?: Numeric
  /**
   * Takes the place of `charge_per_kilometer` if the price changes with the distance. With one type of price only the
   * first entry counts, and its `value` is the price of the whole trip.
   */
  meter_range?: readonly DistanceRange[]
}

/**
 * The prices of a trip with one type of vehicle. Distances are in the company's unit, even where a name says "km". Flags
 * are "Y" or "N".
 */
export type TripPricing = {
  pricing?: Price & {
    pricing_schema?: Numeric
    meter_calculation_type?: Numeric
    extra_charge_per_passenger?: Numeric
    extra_charge_per_luggage?: Numeric
    /** This and the next three are for rentals only. */
    package_fare?: Numeric
    extra_charge_per_km?: Numeric
    extra_charge_per_min?: Numeric
    other_charges?: readonly Charge[]
  }
  final_fare?: FinalFare
  zone_price_applied?: string
  /** The price between two zones. */
  zone_price_model?: Price & { calculation_type?: Numeric; apply_surge_price?: string }
  surge_price?: { multiplier?: Numeric; flat_price?: Numeric }
  tax_list?: readonly TaxEntry[]
  /** The passengers that the price includes, and the most that the vehicle can take. */
  capacity?: Numeric
  max_capacity?: Numeric
  /** The same for pieces of luggage. */
  vehicle_luggage_capacity?: Numeric
  max_luggage_capacity?: Numeric
}

/** Charges for more passengers and luggage than the price includes: each by itself, their sum, and both as a list. */
export type FareExtras = {
  extra_passenger_fare: number
  extra_luggage_fare: number
  other_extra_charges_amount: number
  other_extra_charges: { title: string; value: number }[]
}

/**
 * The fare as calculated on the phone while the trip runs. If the price was fixed beforehand, it may also have the
 * other fields of the server's fare.
 */
export type FareResult = Omit<FinalFare, 'amount'> &
  Partial<FareExtras> & {
    /** What the rider pays. */
    amount: number
    min_fare?: number
    base_fare?: number
    taxDetailsList?: TaxEntry[]
    /** Only for information: not part of `amount`. */
    transaction_charges_amount?: number
    /** Before taxes. */
    trip_fare?: number
  }
