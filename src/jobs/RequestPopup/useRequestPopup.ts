/*
 * Joins one request's control, which lives as long as the popup, with the countdown and the
 * popup's question, and hands the screen all of it as a single object.
 */
import { useLayoutEffect, useState, useSyncExternalStore } from 'react'
import { answers, createRequestControl, type RequestedJob } from './createRequestControl'
import type { PopupRoute } from './popupRoute'
import { usePopup } from './usePopup'
import { useTimeToAnswer } from './useTimeToAnswer'

/** The logic of every screen that asks the driver whether he takes a job. */
export function useRequestPopup(route: PopupRoute, request: RequestedJob) {
  const [{ screen, ...control }] = useState(() => createRequestControl(route, request))
  const { arrival, phase } = useSyncExternalStore(screen.subscribe, screen.read)
  const { timeOut, isAssigned } = request
  const answer = answers[phase]
  const countdown = useTimeToAnswer({
    arrival,
    timeOut,
    isRunning: !isAssigned && !answer,
    onZero: control.onTimeUp,
  })
  // Without a dependency list this runs after every render, so the control, built once from the
  // first request, gets the latest one before the screen is painted.
  useLayoutEffect(() => control.update(request))
  const { question } = usePopup(control)
  return { ...control, ...countdown, isAssigned, answer, question }
}
