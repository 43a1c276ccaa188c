import { useEffect, useEffectEvent, useState } from 'react'
import { steadyTime } from '#/platform/phoneClock'

const SECOND = 1000

/**
 * Counts down in steps of a second. The seconds left are read from the clock, not counted: the browser slows the timers
 * of a page that the driver has left to read his messages.
 */
export function useCountdown(onEnd?: () => void) {
  const [endsAt, setEndsAt] = useState<number>()
  const [seconds, setSeconds] = useState(0)

  const tick = useEffectEvent((end: number) => {
    const left = Math.max(0, Math.ceil((end - steadyTime()) / SECOND))
    setSeconds(left)
    if (left > 0) return
    setEndsAt(undefined)
    onEnd?.()
  })
  useEffect(() => {
    if (endsAt === undefined) return
    const timer = setInterval(() => tick(endsAt), SECOND)
    return () => clearInterval(timer)
  }, [endsAt])

  const start = (duration: number) => {
    setEndsAt(steadyTime() + duration * SECOND)
    setSeconds(Math.ceil(duration))
  }
  return { seconds, start }
}
