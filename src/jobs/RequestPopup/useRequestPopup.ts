import { useIsFocused } from '@react-navigation/native'
import { useEffect, useLayoutEffect, useMemo, useState, useSyncExternalStore } from 'react'
import { AppState } from 'react-native'
import { holdBackButton } from '#/platform/application'
import { phoneTime } from '#/platform/phoneClock'
import { createRequestControl, type RequestedJob } from './createRequestControl'
import type { PopupRoute } from './popupRoute'
import { useCountdown } from './useCountdown'

const followPhone = (onChange: () => void) => {
  const subscription = AppState.addEventListener('change', onChange)
  return () => subscription.remove()
}

/** What goes on behind every screen that asks a driver whether he takes a job. */
export function useRequestPopup(popup: PopupRoute, request: RequestedJob) {
  const [{ screen, ...control }] = useState(() => createRequestControl(popup, request))
  const { arrival, answer, onSure } = useSyncExternalStore(screen.subscribe, screen.read)
  const { open, onBack, onTimeUp, onYes, onNo } = control
  const { timeOut, isAssigned, isBooked } = request
  const isInFront = useIsFocused()
  const isAwake = useSyncExternalStore(followPhone, () => AppState.currentState === 'active')
  const isSeen = isInFront && isAwake
  // The time for a booking begins when he sees its reminder, and anew when he sees it again.
  const seenAt = useMemo(() => (isSeen ? phoneTime() : 0), [isSeen])
  const countdown = useCountdown({
    arrival: isBooked ? seenAt : arrival,
    timeOut,
    isRunning: !isAssigned && !answer && (isSeen || !isBooked),
    onZero: onTimeUp,
  })
  useLayoutEffect(() => control.update(request))
  // The driver may press as soon as he sees the popup. One that opened beneath another must not take that one's presses.
  useLayoutEffect(() => (isInFront ? holdBackButton(onBack) : undefined), [isInFront, onBack])
  useEffect(open, [open])
  return { ...control, ...countdown, isAssigned, answer, question: { visible: !!onSure, onYes, onNo } }
}
