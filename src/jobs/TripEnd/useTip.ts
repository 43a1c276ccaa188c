import { useEffect, useState } from 'react'
import type { Id } from '#/base/ids'
import type { Numeric } from '#/config/codes/TripPricing'
import { store } from '#/core/store/store'
import { tripApi } from '#/net/clients/tripApi'

export type Tip = { amount: Numeric; payment_mode: Numeric }

/** What the customer gave on top, where the company lets him. */
export function useTip(jobId: Id): Tip | undefined {
  const [tip, setTip] = useState<Tip>()
  useEffect(() => {
    if (store.getState().session.company_config?.trip_config.tip_enabled !== 'Y') return
    tripApi.getTip({ trip_id: jobId }, reply => setTip(reply?.tip))
  }, [jobId])
  return tip
}
