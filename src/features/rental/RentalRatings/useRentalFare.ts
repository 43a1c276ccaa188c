import { useCallback } from 'react'
import type { FareBreakdown } from '#/config/codes/FareBreakdown'
import type { RentalFare, RentalRecord } from '#/core/records/rental'
import { listedCharges } from '#/features/rental/rentalService'
import { settle, useWalletPart } from '#/jobs/TripEnd/walletPart'
import { sumOf, toNumber } from '#/live/fare/fareParts'
import { rentalTripApi } from '#/net/clients/rentalTripApi'
import { type Load, useLoaded } from '#/ui/screen/useLoaded'

const breakdownOf = (fare: RentalFare): FareBreakdown => ({
  fromRating: true,
  totalAmount: fare.total_fare,
  trip_fare: fare.trip_fare,
  baseFare: fare.base_fare,
  minFare: fare.package_fare,
  distanceFare: fare.trip_extra_km_amount,
  timeFare: fare.trip_extra_min_amount,
  waitingTimeCharge: fare.trip_wait_time_amount ?? 0,
  extraCharges: fare.trip_extracharge_amount ?? 0,
  surgeMultiplier: toNumber(fare.surge_multiplier) > 0 ? 1 : 0,
  surgeFlatPrice: fare.surge_flat,
  otherExtraChargesAmount: sumOf(listedCharges(fare)),
  otherExtraChargesArray: listedCharges(fare),
  tolls: fare.tolls_amount,
  tax: fare.tax,
  discount: toNumber(fare.discount) + toNumber(fare.promocode_discount),
  calculationMethod: fare.price_type,
  booking_fee: fare.trip_commision_amount,
})

/** What the rider pays for the rental and how, and which of this could not be loaded. */
export function useRentalFare(rental: RentalRecord) {
  const { id: trip_id = '', payment_mode } = rental
  const fare = useLoaded(
    useCallback<Load<FareBreakdown>>(
      (onFare, onError) =>
        rentalTripApi.getTripFare(
          { trip_id },
          reply =>
            // A fare without a total does not mean that the rental was free, so it counts as not loaded.
            reply?.total_fare == null
              ? onError()
              : onFare({ ...breakdownOf(reply), paymentMode: payment_mode }),
          onError,
        ),
      [trip_id, payment_mode],
    ),
  )
  // Both are asked for at the same time, or the rider would wait twice for a server that hangs.
  return settle(fare, useWalletPart(rental))
}
