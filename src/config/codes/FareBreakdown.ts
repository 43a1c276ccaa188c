import type { Charge, Numeric } from './TripPricing'

type Amount = Numeric | undefined

/**
 * The parts of a job's fare, in the company's currency. A service leaves out what it does not know; 0 means that there is
 * no such charge.
 */
export type FareBreakdown = {
  minFare?: Amount
  baseFare?: Amount
  distanceFare?: Amount
  timeFare?: Amount
  /** Shown even if it is 0, but not if it is absent. */
  waitingTimeCharge?: Amount
  helperCharge?: Amount
  extraCharges?: Amount
  surgeMultiplier?: Amount
  surgeFlatPrice?: Amount
  otherExtraChargesAmount?: Amount
  otherExtraChargesArray?: readonly Charge[]
  /** Before tolls, taxes and discounts. */
  trip_fare?: Amount
  /** Shown even if it is 0, but not if it is absent. */
  tolls?: Amount
  tax?: Amount
  taxDetailsList?: readonly { name: string; value: Amount }[]
  discount?: Amount
  addition_discount_amount?: Amount
  booking_fee?: Amount
  transactionChargesAmount?: Amount
  otherChargesArray?: readonly Charge[]
  totalAmount?: Amount
  /** Set for the fare of a finished job, whose total already has the discount taken off. */
  fromRating?: boolean
  /** One of the codes `PRICE_CALCULATION_TYPE_…`. */
  calculationMethod?: Amount
  /** If given, the total also shows in the company's second currency. */
  tripType?: number
  /** What the customer's wallet has paid. */
  amountDeductedFromWallet?: Amount
  /** How the rest is paid. */
  paymentMode?: Amount

  // Labels to show in place of the usual ones.
  minimumFareText?: string
  distanceFareText?: string
  timeFareText?: string
  surgeFareText?: string

  // Some callers pass these, but they are not shown.
  distance?: Amount
  time?: Amount
  ratePerKm?: Amount
  ratePerTime?: Amount
}
