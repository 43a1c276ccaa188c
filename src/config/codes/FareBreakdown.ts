import type { Charge, Numeric } from './TripPricing'

type Amount = Numeric | undefined

/**
 * How a job's fare is made up, in the company's currency. What a service does not know it leaves out; a charge that it
 * knows to be nothing is 0.
 */
export type FareBreakdown = {
  minFare?: Amount
  baseFare?: Amount
  distanceFare?: Amount
  timeFare?: Amount
  /** Shown whenever it is there, even as 0. */
  waitingTimeCharge?: Amount
  helperCharge?: Amount
  extraCharges?: Amount
  surgeMultiplier?: Amount
  surgeFlatPrice?: Amount
  otherExtraChargesAmount?: Amount
  otherExtraChargesArray?: readonly Charge[]
  /** Before tolls, taxes and discounts. */
  trip_fare?: Amount
  /** Shown whenever it is there, even as 0. */
  tolls?: Amount
  tax?: Amount
  taxDetailsList?: readonly { name: string; value: Amount }[]
  discount?: Amount
  addition_discount_amount?: Amount
  booking_fee?: Amount
  transactionChargesAmount?: Amount
  otherChargesArray?: readonly Charge[]
  totalAmount?: Amount
  /** The fare of a finished job: the discount is off its total already. */
  fromRating?: boolean
  /** A price type. */
  calculationMethod?: Amount
  /** With it the total is shown in the company's second currency too. */
  tripType?: number
  /** What the customer's wallet has paid. */
  amountDeductedFromWallet?: Amount
  /** How the rest is paid. */
  paymentMode?: Amount

  // These take the place of the usual labels.
  minimumFareText?: string
  distanceFareText?: string
  timeFareText?: string
  surgeFareText?: string

  // Some callers pass these along, but the breakdown does not show them.
  distance?: Amount
  time?: Amount
  ratePerKm?: Amount
  ratePerTime?: Amount
}
