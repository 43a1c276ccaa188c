import { PAYMENT_ONLINE_PAYMENT } from '#/config/codes/paymentCodes'
import type { Numeric } from '#/config/codes/TripPricing'
import type { DeliveryCharge } from '#/core/records/delivery'
import { sumOf, toNumber } from '#/live/fare/fareParts'

/**
 * The amount and the other charges of a parcel, as the driver sees them. Charges for paying by card are left out. If
 * the parcel was paid online, the charge for booking ahead is left out, too, and subtracted from the amount.
 */
export function settleCharges(
  amount: Numeric | undefined,
  charges: readonly DeliveryCharge[] | undefined,
  paymentMode: Numeric | undefined,
) {
  const isWithheld = ({ schedule_charges }: DeliveryCharge) =>
    schedule_charges === 'Y' && toNumber(paymentMode) === PAYMENT_ONLINE_PAYMENT
  const known = (charges ?? []).filter(({ transaction_charge }) => transaction_charge !== 'Y')
  const listed = known.filter(charge => !isWithheld(charge))
  return { total: toNumber(amount) - toNumber(known.findLast(isWithheld)?.value), listed, sum: sumOf(listed) }
}
