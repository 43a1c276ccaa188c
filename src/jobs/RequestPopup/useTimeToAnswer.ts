import { useEffect, useEffectEvent, useRef, useState } from 'react'
import type { Numeric } from '#/config/codes/TripPricing'
import { timeToAnswer } from '#/live/inHand/keptRequests'
import { startBackgroundTimer } from '#/platform/backgroundTimer'
import { phoneTime, steadyTime } from '#/platform/phoneClock'

const SECOND = 1000

type Ring = {
  /** Milliseconds since the epoch at which the request came. */
  arrival: number
  timeOut: Numeric | undefined
}

/** The seconds that the driver still has to answer. */
export const secondsLeftOf = ({ arrival, timeOut }: Ring): number =>
  Math.max(Math.trunc(timeToAnswer(timeOut) - (phoneTime() - arrival) / SECOND), 0)

type Countdown = Ring & {
  /** The countdown may stop and go on. The time in between counts, too. */
  isRunning: boolean
  /** Called each second once the time is up, so also for a request that opens with no time left. */
  onZero: () => void
}

/** Counts the driver's time to answer. Each popup counts for itself, also beneath another one and in the background. */
export function useTimeToAnswer({ isRunning, onZero, ...ring }: Countdown) {
  const [secondsLeft, setSecondsLeft] = useState(() => secondsLeftOf(ring))
  const endsAt = useRef(0)
  const begin = useEffectEvent(() => {
    const seconds = secondsLeftOf(ring)
    endsAt.current = steadyTime() + seconds * SECOND
    setSecondsLeft(seconds)
  })
  // The seconds left are read from the clock, not counted, because there are no ticks while the phone sleeps.
  const tick = useEffectEvent(() => {
    const seconds = Math.max(Math.round((endsAt.current - steadyTime()) / SECOND), 0)
    setSecondsLeft(seconds)
    if (seconds === 0) onZero()
  })
  useEffect(() => {
    if (!isRunning) return undefined
    begin()
    return startBackgroundTimer(SECOND, tick)
  }, [isRunning])
  return { secondsLeft, maxTime: timeToAnswer(ring.timeOut) }
}
