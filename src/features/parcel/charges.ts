import { PAYMENT_ONLINE_PAYMENT } from '#/config/codes/paymentCodes'
import type { Numeric } from '#/config/codes/TripPricing'
import type { DeliveryCharge } from '#/core/records/delivery'
import { read, sumOf } from '#/live/fare/fareParts'

/**
 * A parcel's amount and further charges as the driver sees them. Charges for paying by card are not his concern. The
 * charge for booking ahead is not his either when it was paid online, and is then taken out of the amount.
 */
export function settleCharges(
  amount: Numeric | undefined,
  charges: readonly DeliveryCharge[] | undefined,
  paymentMode: Numeric | undefined,
) {
  const isWithheld = ({ schedule_charges }: DeliveryCharge) =>
    schedule_charges === 'Y' && read(paymentMode) === PAYMENT_ONLINE_PAYMENT
  const known = (charges ?? []).filter(({ transaction_charge }) => transaction_charge !== 'Y')
  const listed = known.filter(charge => !isWithheld(charge))
  return { total: read(amount) - read(known.findLast(isWithheld)?.value), listed, sum: sumOf(listed) }
}
