import { useCallback } from 'react'
import type { TripFare } from '#/config/codes/TripFare'
import type { Charge } from '#/config/codes/TripPricing'
import type { TripRecord } from '#/core/records/taxi'
import { settle, useWalletPart } from '#/jobs/TripEnd/walletPart'
import { sumOf } from '#/live/fare/fareParts'
import { tripApi } from '#/net/clients/tripApi'
import { type Load, useLoaded } from '#/ui/screen/useLoaded'

/** The fare as the driver sees it. */
export type SettledFare = TripFare & {
  /** The part that the rider's wallet has paid. Missing as long as it is not known. */
  amountDeductedFromWallet?: number
  other_extra_charges?: readonly Charge[]
  other_extra_charges_amount?: number
}

/** The charges for paying by card are in `transaction_charges_amount` already. */
function listCharges(fare: TripFare): SettledFare {
  if (!fare.other_charges) return fare
  const charges = fare.other_charges.filter(charge => charge.transaction_charge !== 'Y')
  return {
    ...fare,
    other_charges: [],
    other_extra_charges: charges,
    other_extra_charges_amount: sumOf(charges),
  }
}

/** What the rider pays for the trip and how, and which of this could not be loaded. */
export function useTripFare(trip: TripRecord) {
  const fare = useLoaded(
    useCallback<Load<SettledFare>>(
      (onFare, onError) =>
        tripApi.getTripFare(
          { trip_id: trip.id ?? '' },
          // A fare without a total does not mean that the trip was free, so it counts as not loaded.
          reply => (reply?.fare?.trip_final_amount == null ? onError() : onFare(listCharges(reply.fare))),
          onError,
        ),
      [trip],
    ),
  )
  return settle(fare, useWalletPart(trip, !!fare.data))
}
