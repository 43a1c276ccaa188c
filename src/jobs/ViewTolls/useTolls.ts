import { useCallback } from 'react'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { type Load, useLoaded } from '#/ui/screen/useLoaded'
import { type TollRow, tollCallsOf } from './tolls'

/** What the driver has paid on the roads of a job, as far as he has entered it. */
export const useTolls = ({ tripId, tripType }: RouteParams['ViewTolls']) =>
  useLoaded(
    useCallback<Load<readonly TollRow[]>>(
      (...answers) => tollCallsOf(tripType).read(tripId, ...answers),
      [tripId, tripType],
    ),
  )
