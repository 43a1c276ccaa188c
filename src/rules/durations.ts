import { serverTime } from '#/platform/phoneClock'
import { Strings } from '#/strings/Strings'
import { timeOf } from './dates'

const DAY = 86_400_000

/** The whole minutes between now and a time in the past or the future. */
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

/**
 * The days between two dates, rounded. Nothing here uses it. Others may know it by this name, so keep it, but do not
 * build on it.
 */
export const getNumberOfDays = (first: Date | number, second: Date | number): number =>
  Math.round(Math.abs(Number(first) - Number(second)) / DAY)

/**
 * `h` is the whole duration in hours, so it may be more than 24. `day` and `month` are the whole duration in those units.
 */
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

/** Writes a duration like "01:02:05", or as the given formatter does. */
export const secondsToHms = (
  seconds: number | string,
  formatter: (parts: DurationParts) => string = asClock,
): string => formatter(partsOf(seconds))

/**
 * A duration in words, without the units that are 0. Nothing here uses it. Others may know it by this name, so keep it,
 * but do not build on it.
 */
export function secondsToHmsString(seconds: number | string): string {
  const { h, m, s } = partsOf(seconds)
  const hours = h >= 1 ? `${h} ${Strings.hour}` : ''
  const minutes = m >= 1 ? ` ${m} ${m === 1 ? Strings.minute : Strings.minutes}` : ''
  const rest = s >= 1 ? ` ${s} ${s === 1 ? Strings.second : Strings.seconds}` : ''
  return hours + minutes + rest
}
