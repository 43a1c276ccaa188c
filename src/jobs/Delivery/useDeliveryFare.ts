import { useCallback } from 'react'
import type { Id } from '#/base/ids'
import type { FareBreakdown } from '#/config/codes/FareBreakdown'
import type { Numeric } from '#/config/codes/TripPricing'
import type { DeliveryFare } from '#/core/records/delivery'
import { toNumber } from '#/live/fare/fareParts'
import { useLoaded } from '#/ui/screen/useLoaded'

/** Gives the fare of a delivery the names that the fare breakdown uses. */
export function breakdownOf<Word extends string>(word: Word, fare: DeliveryFare<Word>): FareBreakdown {
  const own = (part: string) => (fare as Record<string, Numeric | undefined>)[`${word}_${part}_amount`]
  return {
    fromRating: true,
    totalAmount: own('final'),
    baseFare: fare.base_fare,
    minFare: fare.minimum_fare,
    distanceFare: fare.distance_fare,
    timeFare: fare.time_fare,
    waitingTimeCharge: own('wait_time') ?? 0,
    extraCharges: own('extracharge') ?? 0,
    surgeMultiplier: toNumber(fare.surge_fare) > 0 ? 1 : 0,
    surgeFlatPrice: fare.surge_fare,
    tolls: own('tolls'),
    tax: own('tax'),
    discount: toNumber(fare.discount) + toNumber(fare.promocode_discount),
    booking_fee: own('commision'),
    calculationMethod: fare.price_type,
  }
}

/** Reads the fare of a finished job. It must be the same function each time, or the fare is read again. */
export type AskFare<Job> = (job: Job, onFare: (fare: FareBreakdown) => void, onError: () => void) => void

export function useDeliveryFare<Job extends { id?: Id }>(job: Job, askFare: AskFare<Job>) {
  return useLoaded<FareBreakdown>(
    useCallback(
      (onFare, onError) =>
        // A fare without its total counts as not read, or the job would look as if it were free.
        askFare(job, fare => (fare.totalAmount == null ? onError() : onFare(fare)), onError),
      [job, askFare],
    ),
  )
}
