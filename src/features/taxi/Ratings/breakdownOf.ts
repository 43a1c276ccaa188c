import { TRIP_TYPE_NORMAL } from '#/config/codes/Constants'
import type { FareBreakdown } from '#/config/codes/FareBreakdown'
import type { Numeric } from '#/config/codes/TripPricing'
import { toNumber } from '#/live/fare/fareParts'
import type { SettledFare } from './useTripFare'

/** The parts of a taxi trip's fare, as the breakdown names them. */
export const breakdownOf = (
  fare: SettledFare,
  paymentMode: Numeric | undefined,
  taxDetailsList: FareBreakdown['taxDetailsList'],
): FareBreakdown => ({
  tripType: TRIP_TYPE_NORMAL,
  fromRating: true,
  totalAmount: fare.trip_final_amount,
  trip_fare: fare.trip_amount,
  baseFare: fare.base_fare,
  minFare: fare.minimum_fare,
  distanceFare: fare.distance_fare,
  timeFare: fare.time_fare,
  waitingTimeCharge: fare.trip_wait_time_amount ?? 0,
  extraCharges: fare.trip_extracharge_amount ?? 0,
  discount: toNumber(fare.discount) + toNumber(fare.promocode_discount),
  addition_discount_amount: fare.addition_discount_amount,
  surgeMultiplier: toNumber(fare.surge_fare) > 0 ? 1 : 0,
  surgeFlatPrice: fare.surge_fare,
  tolls: fare.trip_tolls_amount,
  tax: fare.trip_tax_amount,
  taxDetailsList,
  calculationMethod: fare.calculation_method,
  booking_fee: fare.trip_commision_amount,
  transactionChargesAmount: fare.transaction_charges_amount,
  otherChargesArray: fare.other_charges ?? undefined,
  otherExtraChargesAmount: fare.other_extra_charges_amount,
  otherExtraChargesArray: fare.other_extra_charges,
  amountDeductedFromWallet: fare.amountDeductedFromWallet,
  paymentMode,
  distance: fare.trip_distance,
  time: fare.trip_time,
  ratePerKm: fare.charge_per_kilometer,
  ratePerTime: fare.ride_time_charge,
})
