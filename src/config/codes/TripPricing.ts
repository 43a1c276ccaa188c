/** An amount, a distance or a code: the server writes some as text. */
export type Numeric = number | string

export type Charge = {
  title?: string
  value?: Numeric
  /** "Y": for online payment only. */
  transaction_charge?: string
}

/** `type` 1 is a percentage of the fare, any other a fixed amount. */
export type TaxEntry = { title?: string; type?: Numeric; value?: Numeric }

/** The server's fare. It holds more than is named here, and is passed on whole. */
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

/** What each unit of distance costs from the unit `min`, counted from 1, to `max`; without it to the end. */
export type DistanceRange = { min?: Numeric; max?: Numeric; value?: Numeric }

/** What a start, a distance and a time cost. */
type Price = {
  calculation_method?: Numeric
  base_fare?: Numeric
  minimum_fare?: Numeric
  /** The distance that the base fare includes. */
  base_km?: Numeric
  charge_per_kilometer?: Numeric
  /** For a minute. */
  ride_time_charge?: Numeric
  meter_range?: readonly DistanceRange[]
}

/**
 * What a trip costs with one type of vehicle. Distances are in the company's unit, whatever a name says, and flags are
 * "Y" or "N".
 */
export type TripPricing = {
  pricing?: Price & {
    pricing_schema?: Numeric
    meter_calculation_type?: Numeric
    extra_charge_per_passenger?: Numeric
    extra_charge_per_luggage?: Numeric
    /** Of rentals, as the next three. */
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
  /** Seats that the price includes, and all there are. */
  capacity?: Numeric
  max_capacity?: Numeric
  /** The same for pieces of luggage. */
  vehicle_luggage_capacity?: Numeric
  max_luggage_capacity?: Numeric
}

/** For more passengers and luggage than the price includes. */
export type FareExtras = {
  extra_passenger_fare: number
  extra_luggage_fare: number
  other_extra_charges_amount: number
  other_extra_charges: { title: string; value: number }[]
}

/** The running fare. A fixed price and a price by zone hold also what the server's own fare says. */
export type FareResult = Omit<FinalFare, 'amount'> &
  Partial<FareExtras> & {
    /** What the rider pays. */
    amount: number
    min_fare?: number
    base_fare?: number
    taxDetailsList?: TaxEntry[]
    /** Told, but not part of the amount. */
    transaction_charges_amount?: number
    /** Before taxes. */
    trip_fare?: number
  }
