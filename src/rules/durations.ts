import { serverTime } from '#/platform/phoneClock'
import { Strings } from '#/strings/Strings'
import { timeOf } from './dates'

const DAY = 86_400_000

/** Whole minutes between a time and now, whichever comes first. */
export const getDifferenceTwoDatesInMins = (unixSeconds: number): number =>
  Math.floor(Math.abs(serverTime() / 1000 - unixSeconds) / 60)

/** The age of a date in words, in the largest unit that fits. */
export function getFormatedBetweenTwoDates(date: string | number | Date): string {
  const days = getDifferenceTwoDatesInMins(timeOf(date) / 1000) / 1440
  const months = days / 30
  if (days <= 31) return `${Math.floor(days)} ${Strings.days}`
  if (months <= 12) return `${Math.floor(months)} ${Strings.months}`
  return `${Math.floor(months / 12)} ${Strings.years}`
}

/** Days between two dates, to the nearest whole one. Others know it by its name: keep it, but build nothing on it. */
export const getNumberOfDays = (first: Date | number, second: Date | number): number =>
  Math.round(Math.abs(Number(first) - Number(second)) / DAY)

/** `h` counts all hours, beyond a day too; `day` and `month` say how many of those they make. */
export type DurationParts = { month: number; day: number; h: number; m: number; s: number }

function partsOf(seconds: number | string): DurationParts {
  const total = Math.trunc(Number(seconds)) || 0
  const h = Math.floor(total / 3600)
  const day = Math.floor(h / 24)
  return { month: Math.floor(day / 30), day, h, m: Math.floor(total / 60) % 60, s: total % 60 }
}

function asClock({ h, m, s }: DurationParts): string {
  const shown = h > 0 ? [h, m, s] : [m, s]
  return shown.map(part => String(part).padStart(2, '0')).join(':')
}

/** A duration as on a clock, or as the formatter writes it. */
export const secondsToHms = (
  seconds: number | string,
  formatter: (parts: DurationParts) => string = asClock,
): string => formatter(partsOf(seconds))

/**
 * A duration in words. Units that count nothing are left out.
 * Others know it by its name: keep it, but build nothing on it.
 */
export function secondsToHmsString(seconds: number | string): string {
  const { h, m, s } = partsOf(seconds)
  const hours = h >= 1 ? `${h} ${Strings.hour}` : ''
  const minutes = m >= 1 ? ` ${m} ${m === 1 ? Strings.minute : Strings.minutes}` : ''
  const rest = s >= 1 ? ` ${s} ${s === 1 ? Strings.second : Strings.seconds}` : ''
  return hours + minutes + rest
}
