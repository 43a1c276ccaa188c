import { useCallback } from 'react'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { type Load, useLoaded } from '#/ui/screen/useLoaded'
import { type TollRow, tollCallsOf } from './tolls'

/** The tolls of a job that the driver has entered. */
export const useTolls = ({ tripId, tripType }: RouteParams['ViewTolls']) =>
  useLoaded(
    useCallback<Load<readonly TollRow[]>>(
      (...answers) => tollCallsOf(tripType).read(tripId, ...answers),
      [tripId, tripType],
    ),
  )
