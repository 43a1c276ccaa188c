/*
 * Requests the tip of a job after mounting and again when the job id changes, and returns
 * undefined until a reply brings one.
 */
import { useEffect, useState } from 'react'
import { store } from '#/app/core/store/store'
import type { Id } from '#/base/ids'
import type { Numeric } from '#/config/codes/TripPricing'
import { tripApi } from '#/net/clients/tripApi'

export type Tip = { amount: Numeric; payment_mode: Numeric }

/** What the customer gave on top, where the company lets him. */
export function useTip(jobId: Id): Tip | undefined {
  const [tip, setTip] = useState<Tip>()
  useEffect(() => {
    // A missing company config is treated like a disabled tip: no request goes out. The setting is
    // read when the effect runs, so a later change alone does not trigger a request.
    if (store.getState().session.company_config?.trip_config.tip_enabled !== 'Y') return
    tripApi.getTip({ trip_id: jobId }, reply => setTip(reply?.tip))
  }, [jobId])
  return tip
}
