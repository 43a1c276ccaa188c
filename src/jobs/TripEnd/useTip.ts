import { useCallback } from 'react'
import type { Id } from '#/base/ids'
import type { Numeric } from '#/config/codes/TripPricing'
import { store } from '#/core/store/store'
import { tripApi } from '#/net/clients/tripApi'
import { type Load, useLoaded } from '#/ui/screen/useLoaded'

export type Tip = { amount: Numeric; payment_mode: Numeric }

/** The customer's tip, if the company allows tips. */
export function useTip(jobId: Id): Tip | undefined {
  const load = useCallback<Load<Tip | undefined>>(
    (onSuccess, onError) => tripApi.getTip({ trip_id: jobId }, reply => onSuccess(reply?.tip), onError),
    [jobId],
  )
  const isOffered = store.getState().session.company_config?.trip_config.tip_enabled === 'Y'
  return useLoaded(isOffered ? load : undefined).data
}
