import { useCallback } from 'react'
import type { Id } from '#/base/ids'
import { NO_DATA_FOUND } from '#/config/codes/Constants'
import type { Tip } from '#/core/records/job'
import { store } from '#/core/store/store'
import { tripApi } from '#/net/clients/tripApi'
import { type Load, useLoaded } from '#/ui/screen/useLoaded'

/** Stands for the answer that there is none: the customer may have taken back what the phone knows of. */
const NO_TIP: Tip = { amount: 0, payment_mode: 0 }

/** The customer's tip, if the company allows tips. Without an id the server is not asked. */
export function useTip(jobId: Id | undefined): Tip | undefined {
  const load = useCallback<Load<Tip>>(
    (onSuccess, onError) =>
      tripApi.getTip(
        { trip_id: jobId ?? '' },
        reply => onSuccess(reply?.tip ?? NO_TIP),
        (_message, errorCode) => (errorCode === NO_DATA_FOUND ? onSuccess(NO_TIP) : onError()),
      ),
    [jobId],
  )
  const isOffered = store.getState().session.company_config?.trip_config.tip_enabled === 'Y'
  return useLoaded(isOffered && jobId !== undefined ? load : undefined).data
}
