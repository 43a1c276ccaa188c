import {
  PRICE_CALCULATION_TYPE_FIX,
  PRICE_TYPE_PER_KM_FOR_CHART_PRICE,
  PRICE_TYPE_RANGE_FOR_CHART_PRICE,
  RENTAL_FARE_TYPE_CUSTOM,
  RENTAL_FARE_TYPE_HOURLY,
} from '#/config/codes/Constants'
import type {
  Charge,
  DistanceRange,
  FareExtras,
  FareResult,
  FinalFare,
  Numeric,
  TaxEntry,
  TripPricing,
} from '#/config/codes/TripPricing'
import { calculateFoodFare } from './calculateFoodFare'
import { fareByRanges, fareOfDistance, roundUp, sumOf, taxesOn, toNumber } from './fareParts'

type Given = Numeric | undefined
type Taxes = readonly TaxEntry[] | undefined

/** The only payment mode with transaction charges. */
const ONLINE_PAYMENT = 2

/** Codes for how the price of a zone is calculated. */
const ZONE_MINIMUM_ONLY = 1
const ZONE_DISTANCE_AND_TIME = 2

export type RentalPackage = {
  rental_package_type?: number
  number_of_hours?: Numeric
  number_of_days?: Numeric
  /** The distance that each hour or day of the package includes. */
  rental_package_km?: Numeric
  /** The hours that each hour or day of the package includes. */
  rental_package_hour?: Numeric
}

export type RentalFareResult = FareExtras & {
  amount: number
  extraKmPrice: number
  extraHourPrice: number
  /** Distance beyond the package. */
  extraPackageKm: number
  /** Minutes beyond the package. */
  extraPackageHours: number
  taxAmount: number
  transaction_charges_amount: number
  taxDetailsList?: TaxEntry[]
}

const hasZonePrice = ({ zone_price_applied }: TripPricing) => zone_price_applied === 'Y'

/** The price of extra passengers or luggage. It is 0 if the vehicle cannot take more than its price includes. */
function fareOfExtra(count: Given, included: Given, most: Given, price: Given): number {
  const isLimited = included == null || most == null || toNumber(most) <= toNumber(included)
  return isLimited || toNumber(count) <= toNumber(included)
    ? 0
    : roundUp((toNumber(count) - toNumber(included)) * toNumber(price))
}

/** A fare before the minimum fare, the surge and the taxes are applied. */
type Parts = Required<Pick<FareResult, 'amount' | 'min_fare' | 'base_fare' | 'distance_fare' | 'time_fare'>>

type ZoneFare = FinalFare & Parts

const partsOf = ({ amount, min_fare, base_fare, distance_fare, time_fare }: Parts): Parts => ({
  amount,
  min_fare,
  base_fare,
  distance_fare,
  time_fare,
})

type Terms = { taxes: Taxes; multiplier: Given; flatPrice: Given; paymentMode: Given }

function completeFare(trip: TripPricing, parts: Parts, terms: Terms, extras: FareExtras): FareResult {
  const { taxes, multiplier, flatPrice, paymentMode } = terms
  const other = FareCalculator.checkForOtherChargesTaxi(
    trip,
    parts.min_fare,
    multiplier,
    flatPrice,
    parts.amount,
    taxes,
    paymentMode,
  )
  return {
    ...parts,
    ...extras,
    amount: other.totalFare + extras.other_extra_charges_amount,
    tax_amount: other.taxAmount,
    discount: 0,
    surge_fare: other.surgeMultiplierPrice,
    transaction_charges_amount: other.transaction_charges_amount,
    other_charges: other.other_charges,
    taxDetailsList: other.taxDetailsList,
    trip_fare: other.tripFare,
  }
}

/**
 * Calculates the price of a trip from the price list of its vehicle type. The functions change nothing that they are
 * given.
 */
export const FareCalculator = {
  calculateFoodFare,

  /** The fare of a taxi trip by distance and time. */
  calculateTaxiFare(
    trip: TripPricing,
    taxes: Taxes,
    distance: number,
    minutes: number,
    multiplier: Given,
    flatPrice: Given,
    paymentMode: Given,
    passengers: Given,
    luggage: Given,
  ): FareResult {
    const { pricing, final_fare } = trip
    const base_fare = roundUp(pricing?.base_fare)
    const min_fare = roundUp(pricing?.minimum_fare)
    const extras = FareCalculator.checkForExtraPassengerLuggageCharges(trip, passengers, luggage)
    const terms = { taxes, multiplier, flatPrice, paymentMode }

    const fixed = FareCalculator.checkForFinalFare(trip)
    if (fixed) {
      const charges = FareCalculator.checkForOtherCharges(final_fare?.other_charges, paymentMode)
      return { ...fixed, ...extras, transaction_charges_amount: charges, min_fare, base_fare }
    }
    const zone = FareCalculator.checkForZonePrice(trip, distance, minutes)
    if (zone) return completeFare(trip, { ...partsOf(zone), base_fare: 0 }, terms, extras)

    const distance_fare = fareOfDistance(distance, pricing?.base_km, pricing?.charge_per_kilometer)
    const time_fare = roundUp(minutes * toNumber(pricing?.ride_time_charge))
    const amount = base_fare + distance_fare + time_fare
    // If the rider pays the minimum fare, the parts for distance and time are not shown.
    const shown = amount < min_fare ? { distance_fare: 0, time_fare: 0 } : { distance_fare, time_fare }
    return completeFare(trip, { amount, min_fare, base_fare, ...shown }, terms, extras)
  },

  /** The fare that was fixed when the trip was booked, if there is one. */
  checkForFinalFare({ pricing, final_fare }: TripPricing): FareResult | undefined {
    if (toNumber(pricing?.calculation_method) !== PRICE_CALCULATION_TYPE_FIX || !final_fare) return undefined
    const { amount, booking_fee, tax_amount } = final_fare
    return { ...final_fare, amount: toNumber(amount) + toNumber(booking_fee) + toNumber(tax_amount) }
  },

  /** The price between two zones, if there is one. */
  checkForZonePrice(trip: TripPricing, distance: number, minutes: number): ZoneFare | undefined {
    if (!hasZonePrice(trip)) return undefined
    const zone = trip.zone_price_model ?? {}
    const minimum = roundUp(zone.minimum_fare)
    const base_fare = roundUp(zone.base_fare)
    const time_fare = roundUp(minutes * toNumber(zone.ride_time_charge))
    const method = toNumber(zone.calculation_method)
    const type = toNumber(zone.calculation_type)

    const fareOf = (total: number, min_fare: number, distance_fare = 0, time_fare = 0) => ({
      ...trip.final_fare,
      amount: Math.max(total, min_fare),
      base_fare,
      min_fare,
      time_fare,
      distance_fare,
    })
    if (method === ZONE_DISTANCE_AND_TIME) {
      const distance_fare = fareOfDistance(distance, zone.base_km, zone.charge_per_kilometer)
      return fareOf(base_fare + distance_fare + time_fare, minimum, distance_fare, time_fare)
    }
    if (method !== ZONE_MINIMUM_ONLY && type === PRICE_TYPE_PER_KM_FOR_CHART_PRICE) {
      const distance_fare = roundUp(fareByRanges(distance, zone.meter_range))
      return fareOf(distance_fare + base_fare + time_fare, minimum, distance_fare, time_fare)
    }
    if (method !== ZONE_MINIMUM_ONLY && type === PRICE_TYPE_RANGE_FOR_CHART_PRICE) {
      const price = toNumber(zone.meter_range?.[0] ? zone.meter_range[0].value : zone.minimum_fare)
      return fareOf(roundUp(price), price)
    }
    return fareOf(minimum, minimum)
  },

  /** Applies the minimum fare, the surge and the taxes. */
  checkForOtherChargesTaxi(
    trip: TripPricing,
    minimum: number,
    multiplier: Given,
    flatPrice: Given,
    fareSoFar: number,
    taxes: Taxes,
    paymentMode: Given,
  ) {
    let totalFare = fareSoFar
    let surgeMultiplierPrice = 0
    let tripFare = 0
    if (!hasZonePrice(trip) || trip.zone_price_model?.apply_surge_price !== 'N') {
      const fare = Math.max(fareSoFar, minimum)
      surgeMultiplierPrice = roundUp(fare * Math.max(toNumber(multiplier) - 1, 0))
      totalFare = tripFare = fare + surgeMultiplierPrice + Math.max(toNumber(flatPrice), 0)
    }
    const taxDetailsList = taxesOn(totalFare, taxes)
    const taxAmount = roundUp(sumOf(taxDetailsList))
    const other_charges = trip.final_fare?.other_charges
    return {
      totalFare: totalFare + taxAmount,
      taxAmount,
      surgeMultiplierPrice,
      transaction_charges_amount: FareCalculator.checkForOtherCharges(other_charges, paymentMode),
      other_charges,
      taxDetailsList,
      tripFare,
    }
  },

  /** The transaction charges of an online payment. They are 0 for all other payments. */
  checkForOtherCharges(charges: readonly Charge[] | undefined, paymentMode: Given): number {
    const isOnline = toNumber(paymentMode) === ONLINE_PAYMENT
    return roundUp(isOnline ? sumOf(charges?.filter(charge => charge.transaction_charge === 'Y')) : 0)
  },

  checkForExtraPassengerLuggageCharges(trip: TripPricing, passengers: Given, luggage: Given): FareExtras {
    const { pricing, capacity, max_capacity, vehicle_luggage_capacity, max_luggage_capacity } = trip
    const forPassengers = fareOfExtra(passengers, capacity, max_capacity, pricing?.extra_charge_per_passenger)
    const forLuggage = fareOfExtra(
      luggage,
      vehicle_luggage_capacity,
      max_luggage_capacity,
      pricing?.extra_charge_per_luggage,
    )
    return {
      extra_passenger_fare: forPassengers,
      extra_luggage_fare: forLuggage,
      other_extra_charges_amount: forPassengers + forLuggage,
      other_extra_charges: [
        { title: 'ExtraPassengerCharge', value: forPassengers },
        { title: 'ExtraLuggageCharge', value: forLuggage },
      ],
    }
  },

  /** The fare of a taxi trip by ranges of distance. */
  calculateFareForMeterPrice(
    trip: TripPricing,
    taxes: Taxes,
    distance: number,
    minutes: number,
    multiplier: Given,
    flatPrice: Given,
    ranges: readonly DistanceRange[] | undefined,
    _withBreakdown: boolean,
    paymentMode: Given,
    passengers: Given,
    luggage: Given,
  ): FareResult {
    const base_fare = toNumber(trip.pricing?.base_fare)
    const min_fare = toNumber(trip.pricing?.minimum_fare)
    const fixed = FareCalculator.checkForFinalFare(trip)
    if (fixed) return { ...fixed, min_fare, base_fare }

    const extras = FareCalculator.checkForExtraPassengerLuggageCharges(trip, passengers, luggage)
    const zone = FareCalculator.checkForZonePrice(trip, distance, minutes)
    if (zone && toNumber(trip.zone_price_model?.calculation_type) === PRICE_TYPE_RANGE_FOR_CHART_PRICE)
      return { ...zone, ...extras }

    const distance_fare = fareByRanges(distance, ranges)
    const time_fare = minutes * toNumber(trip.pricing?.ride_time_charge)
    const amount = distance_fare + base_fare + time_fare
    const parts = zone ? partsOf(zone) : { amount, min_fare, base_fare, distance_fare, time_fare }
    const terms = { taxes, multiplier, flatPrice, paymentMode }
    const { trip_fare: _, ...fare } = completeFare(trip, parts, terms, extras)
    return fare
  },

  /**
   * The fare of a rental by a package of hours or days. Not used here: the screens use the function of the same name in
   * `features/rental/RentalOnTrip/`. Others rely on this one, so keep it, but do not use it for anything new.
   */
  calculateRentalFare(
    trip: TripPricing,
    taxes: Taxes,
    distance: number,
    hours: number,
    multiplier: Given,
    flatPrice: Given,
    paymentMode: Given,
    rentalPackage: RentalPackage | undefined,
    passengers: Given,
    luggage: Given,
  ): RentalFareResult {
    const { pricing } = trip
    const { rental_package_type, number_of_hours, number_of_days, rental_package_km, rental_package_hour } =
      rentalPackage ?? {}
    const isCustom = rental_package_type === RENTAL_FARE_TYPE_CUSTOM
    const isHourly = rental_package_type === RENTAL_FARE_TYPE_HOURLY
    const units = isCustom ? 1 : toNumber(isHourly ? number_of_hours : number_of_days)

    const extraDistance = Math.max(distance - toNumber(rental_package_km) * units, 0)
    const extraMinutes = 60 * Math.max(hours - toNumber(rental_package_hour) * units, 0)
    const extraKmPrice = extraDistance * toNumber(pricing?.extra_charge_per_km)
    const extraHourPrice = extraMinutes * toNumber(pricing?.extra_charge_per_min)
    const packageFare = toNumber(pricing?.package_fare) * units + extraKmPrice + extraHourPrice
    const fare = packageFare * Math.max(toNumber(multiplier), 1) + Math.max(toNumber(flatPrice), 0)

    const taxDetailsList = taxesOn(fare, taxes)
    const taxAmount = sumOf(taxDetailsList)
    const charges = FareCalculator.checkForOtherCharges(pricing?.other_charges, paymentMode)
    const extras = FareCalculator.checkForExtraPassengerLuggageCharges(trip, passengers, luggage)
    return {
      ...extras,
      amount: fare + taxAmount + charges + extras.other_extra_charges_amount,
      extraHourPrice,
      extraKmPrice,
      extraPackageHours: isCustom ? 0 : extraMinutes,
      extraPackageKm: isCustom ? 0 : extraDistance,
      taxAmount,
      transaction_charges_amount: charges,
      taxDetailsList,
    }
  },
}
