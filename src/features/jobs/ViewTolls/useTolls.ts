import { useEffect, useState } from 'react'
import type { RouteParams } from '#/app/core/navigation/RouteParams'
import { type TollRow, tollCallsOf } from './tolls'

/** What the driver has paid on the roads of a job, as far as he has entered it. */
export function useTolls({ tripId, tripType }: RouteParams['ViewTolls']): readonly TollRow[] {
  const [tolls, setTolls] = useState<readonly TollRow[]>([])
  useEffect(() => {
    tollCallsOf(tripType).read(tripId, setTolls)
  }, [tripId, tripType])
  return tolls
}
