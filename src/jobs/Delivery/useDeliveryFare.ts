import { useCallback } from 'react'
import type { Id } from '#/base/ids'
import type { FareBreakdown } from '#/config/codes/FareBreakdown'
import type { Numeric } from '#/config/codes/TripPricing'
import type { DeliveryFare } from '#/core/records/delivery'
import { read } from '#/live/fare/fareParts'
import { useLoaded } from '#/ui/screen/useLoaded'

/** The parts of a fare that all deliveries have, as the breakdown names them. */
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
    surgeMultiplier: read(fare.surge_fare) > 0 ? 1 : 0,
    surgeFlatPrice: fare.surge_fare,
    tolls: own('tolls'),
    tax: own('tax'),
    discount: read(fare.discount) + read(fare.promocode_discount),
    booking_fee: own('commision'),
    calculationMethod: fare.price_type,
  }
}

/** Reads the fare of a finished job. Must keep its identity. */
export type AskFare<Job> = (job: Job, onFare: (fare: FareBreakdown) => void, onError: () => void) => void

export function useDeliveryFare<Job extends { id?: Id }>(job: Job, askFare: AskFare<Job>) {
  return useLoaded<FareBreakdown>(
    useCallback(
      (onFare, onError) =>
        // Without its total a fare says nothing, least of all that the job was free.
        askFare(job, fare => (fare.totalAmount == null ? onError() : onFare(fare)), onError),
      [job, askFare],
    ),
  )
}
