/*
 * Loads the final fare of a parcel and shows it with the tip on the shared end screen. askFare
 * turns the server's reply into the breakdown that useDeliveryFare works with, after settleCharges
 * has sorted the charges by the way the parcel was paid. Leaving the screen goes through
 * leaveJobEnd.
 */
import type { RouteParams } from '#/core/navigation/RouteParams'
import type { ParcelRecord } from '#/core/records/parcel'
import { DeliveryEnd } from '#/jobs/Delivery/DeliveryEnd'
import { type AskFare, breakdownOf, useDeliveryFare } from '#/jobs/Delivery/useDeliveryFare'
import { TipLine } from '#/jobs/TripEnd/TipLine'
import { useTip } from '#/jobs/TripEnd/useTip'
import { toNumber } from '#/live/fare/fareParts'
import { leaveJobEnd } from '#/live/inHand/showJobEnd'
import { ParcelTripApi } from '#/net/clients/ParcelTripApi'
import { Strings } from '#/strings/Strings'
import { settleCharges } from './charges'

const askFare: AskFare<ParcelRecord> = ({ id = '', payment_mode }, onFare, onError) =>
  ParcelTripApi.getTripFare(
    { parcel_id: id },
    reply => {
      const fare = reply?.fare
      // A reply without a final amount is treated as a failure, but an amount of 0 is a valid
      // fare.
      if (fare?.parcel_final_amount == null) return onError()
      // Example: for a final amount of 120, paid online with a booking charge of 5, total is 115.
      // With a tax of 10, tolls of 3 and a discount of 8, trip_fare is 115 - 10 - 3 + 8 = 110.
      // These fields follow the spread of breakdownOf, so they replace any of the same name in it.
      const { total, listed, sum } = settleCharges(fare.parcel_final_amount, fare.other_charges, payment_mode)
      onFare({
        ...breakdownOf('parcel', fare),
        totalAmount: total,
        trip_fare:
          total -
          toNumber(fare.parcel_tax_amount) -
          toNumber(fare.parcel_tolls_amount) +
          toNumber(fare.promocode_discount),
        transactionChargesAmount: 0,
        otherChargesArray: [],
        otherExtraChargesAmount: sum,
        otherExtraChargesArray: listed,
      })
    },
    onError,
  )

/** The end of a parcel job, with its fare and its tip. The driver rates nobody. */
export function ParcelRatings({ route }: { route: { params: RouteParams['ParcelRatings'] } }) {
  const { trip } = route.params
  const tip = useTip(trip.id ?? '')
  const fare = useDeliveryFare(trip, askFare)
  return (
    <DeliveryEnd
      number={trip.parcel_number}
      fare={fare}
      tip={<TipLine tip={tip} />}
      description={`${Strings.ParcelTripDescription} ${trip.sender_info?.full_name ?? ''}`}
      onDone={leaveJobEnd}
    />
  )
}
