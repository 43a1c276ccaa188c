import { useEffect, useEffectEvent, useRef, useState } from 'react'
import type { Numeric } from '#/config/codes/TripPricing'
import { timeToAnswer } from '#/live/inHand/keptRequests'
import { startBackgroundTimer } from '#/platform/backgroundTimer'
import { phoneTime } from '#/platform/phoneClock'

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
export function useCountdown({ isRunning, onZero, ...ring }: Countdown) {
  const [secondsLeft, setSecondsLeft] = useState(() => secondsLeftOf(ring))
  // After the phone has slept, the missed ticks come all at once, before anything is drawn.
  const counted = useRef(secondsLeft)
  const count = useEffectEvent((seconds: number) => {
    counted.current = Math.max(seconds, 0)
    setSecondsLeft(counted.current)
  })
  const tick = useEffectEvent(() => {
    count(counted.current - 1)
    if (counted.current === 0) onZero()
  })
  const begin = useEffectEvent(() => count(secondsLeftOf(ring)))
  useEffect(() => {
    if (!isRunning) return undefined
    begin()
    return startBackgroundTimer(SECOND, tick)
  }, [isRunning])
  return { secondsLeft, maxTime: timeToAnswer(ring.timeOut) }
}
