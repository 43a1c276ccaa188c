import { useEffect, useReducer } from 'react'
import { serverTime } from '#/platform/phoneClock'
import { secondsToHms } from '#/rules/durations'

export const secondsUntil = (time: number): number => Math.max(Math.trunc((time - serverTime()) / 1000), 0)

/** The seconds until a time, read from the clock each second: so they are right after the phone has slept. */
export function useSecondsUntil(time: number): number {
  const [, redraw] = useReducer((beats: number) => beats + 1, 0)
  const seconds = secondsUntil(time)
  const isCounting = seconds > 0
  useEffect(() => {
    if (!isCounting) return
    const timer = setInterval(redraw, 1000)
    return () => clearInterval(timer)
  }, [isCounting])
  return seconds
}

/** Such as "in 00:01:15 mins". */
export const countdownText = (seconds: number, words: { in: string; mins: string }) =>
  secondsToHms(seconds, ({ h, m, s }) => {
    const clock = [h, m, s].map(part => String(part).padStart(2, '0')).join(':')
    return `${words.in} ${clock} ${h > 0 ? 'hrs' : words.mins}`
  })
