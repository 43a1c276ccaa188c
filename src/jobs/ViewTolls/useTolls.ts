/*
 * Reads a job's toll rows with the client for its trip type; a new trip id or type makes a new
 * load function.
 */
import { useCallback } from 'react'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { type TollRow, tollCallsOf } from '#/net/clients/tollCalls'
import { showErrorToast } from '#/ui/dialogs/toasts'
import { type Load, useLoaded } from '#/ui/screen/useLoaded'

/** The tolls of a job that the driver has entered. */
export const useTolls = ({ tripId, tripType }: RouteParams['ViewTolls']) =>
  useLoaded(
    useCallback<Load<readonly TollRow[]>>(
      (onTolls, onError) => {
        // `onError` is given no text, so the toast is what carries the message.
        const fail = (message: string) => {
          showErrorToast(message)
          onError()
        }
        tollCallsOf(tripType).read(tripId, onTolls, fail, true)
      },
      [tripId, tripType],
    ),
  )
