import { useEffect, useEffectEvent, useRef, useState } from 'react'
import type { Numeric } from '#/config/codes/TripPricing'
import { startBeat } from '#/platform/backgroundTimer'

const SECOND = 1000
const USUAL_TIME = 30

type Countdown = {
  /** Milliseconds since the epoch at which the request came. */
  arrival: number
  timeOut: Numeric | undefined
  isRunning: boolean
  /** A request that opens with no time left still waits for the driver. */
  waitsWhenLate?: boolean
  onZero: () => void
}

/** The driver's time to answer. Each popup counts for itself, also beneath another and in the background. */
export function useCountdown({ arrival, timeOut, isRunning, waitsWhenLate, onZero }: Countdown) {
  const maxTime = Number.parseInt(String(timeOut || USUAL_TIME), 10) || 0
  const [secondsLeft, setSecondsLeft] = useState(() =>
    Math.max(Math.trunc(maxTime - (Date.now() - arrival) / SECOND), 0),
  )
  const [isLate] = useState(secondsLeft === 0)
  const isCounting = isRunning && !(isLate && waitsWhenLate)
  // Ticks that the phone slept through come all at once, before anything is drawn.
  const counted = useRef(secondsLeft)
  const tick = useEffectEvent(() => {
    counted.current = Math.max(counted.current - 1, 0)
    setSecondsLeft(counted.current)
    if (counted.current === 0) onZero()
  })
  useEffect(() => (isCounting ? startBeat(SECOND, tick) : undefined), [isCounting])
  return { secondsLeft, maxTime }
}
