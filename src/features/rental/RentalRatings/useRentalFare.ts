import { useCallback } from 'react'
import type { FareBreakdown } from '#/config/codes/FareBreakdown'
import { PAYMENT_CASH } from '#/config/codes/paymentCodes'
import type { RentalFare, RentalRecord } from '#/core/records/rental'
import { listedCharges } from '#/features/rental/rentalService'
import { NO_WALLET_PART } from '#/jobs/TripEnd/restOf'
import { read, sumOf } from '#/live/fare/fareParts'
import { rentalTripApi } from '#/net/clients/rentalTripApi'
import { tripApi } from '#/net/clients/tripApi'
import { rememberAsker } from '#/ui/dialogs/createLayer'
import { type Load, useLoaded } from '#/ui/screen/useLoaded'

/** Milliseconds. The server settles the wallet's part a moment after the end. */
const BEFORE_WALLET = 1000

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
  surgeMultiplier: read(fare.surge_multiplier) > 0 ? 1 : 0,
  surgeFlatPrice: fare.surge_flat,
  otherExtraChargesAmount: sumOf(listedCharges(fare)),
  otherExtraChargesArray: listedCharges(fare),
  tolls: fare.tolls_amount,
  tax: fare.tax,
  discount: read(fare.discount) + read(fare.promocode_discount),
  calculationMethod: fare.price_type,
  booking_fee: fare.trip_commision_amount,
})

/** What the rider pays. `amountDeductedFromWallet` is absent where the server has not told what his wallet paid. */
export function useRentalFare({ id: trip_id = '', user_id, wallet_id, payment_mode }: RentalRecord) {
  const load = useCallback<Load<FareBreakdown>>(
    (onFare, onError) => {
      const getTripFare = (amountDeductedFromWallet: number | undefined) =>
        rentalTripApi.getTripFare(
          { trip_id },
          // Without its total a fare says nothing, least of all that the trip was free.
          fare =>
            fare?.total_fare == null
              ? onError()
              : onFare({ ...breakdownOf(fare), amountDeductedFromWallet, paymentMode: payment_mode }),
          onError,
        )
      if (read(payment_mode) !== PAYMENT_CASH || !wallet_id) return getTripFare(0)
      setTimeout(rememberAsker(), BEFORE_WALLET, () =>
        tripApi.getTripFareDeductionFromWallet(
          { trip_id, user_id: user_id ?? '', wallet_id },
          ({ amount }) => getTripFare(read(amount)),
          (_message, errorCode) => getTripFare(errorCode === NO_WALLET_PART ? 0 : undefined),
        ),
      )
    },
    [trip_id, user_id, wallet_id, payment_mode],
  )
  const fare = useLoaded(load)
  return { ...fare, isAsking: fare.status === 'loading' || fare.isRefreshing }
}
