import dayjs from 'dayjs'
import { EditionConfig } from '#/config/edition/EditionConfig'

/** A Unix time in seconds or milliseconds, as number or text; a date text from the server; or a date. */
export type DateValue = number | string | Date | null | undefined

/** A Unix time above this must be in milliseconds. */
const LAST_SECOND = 10_000_000_000

/** Matches a Unix time written as text. The date library would take it for a year. */
const UNIX_TIME = /^\d+$/

export const getDateFormat = (): string => EditionConfig.dateFormat || 'ddd, MMM DD'

export const getTimeFormat = (): string => EditionConfig.timeFormat || 'hh:mm A'

export const getDateTimeFormat = (): string => `${getDateFormat()} ${getTimeFormat()}`

/** Converts a Unix time to milliseconds. The server sends some in seconds and some in milliseconds. */
export const toMilliseconds = (time: number): number => (time > LAST_SECOND ? time : time * 1000)

function toDate(value: DateValue, isUnix: boolean) {
  // Without this, a missing value would become the present moment or the year 1970.
  if (value === undefined || value === null || value === '') return dayjs(null)
  const isTime = isUnix || typeof value === 'number' || (typeof value === 'string' && UNIX_TIME.test(value))
  return dayjs(isTime ? toMilliseconds(Number(value)) : value)
}

/** The milliseconds since 1970 of a date text or a Unix time; the server sends both. `NaN` if the value is no date. */
export const timeOf = (value: DateValue): number => toDate(value, false).valueOf()

const RIGHT_TO_LEFT = /[\p{sc=Arabic}\p{sc=Hebrew}]/u

/**
 * Adds invisible marks around an Arabic or Hebrew text, so that it keeps its own order within an English line. Such lines
 * occur where a translation is missing.
 */
const apart = (text: string): string => (RIGHT_TO_LEFT.test(text) ? `\u2068${text}\u2069` : text)

const write = (date: dayjs.Dayjs, pattern: string): string =>
  date.isValid() ? apart(date.format((pattern || getDateTimeFormat()).replace('yyyy', 'YYYY'))) : ''

/**
 * Writes a date in the driver's language; an empty text if the value is no date. Without a pattern it has the edition's
 * date and time. If the value may be a date text, set `isUnix` to false: otherwise such a text counts as no date.
 */
export const formatDate = (value: DateValue, pattern = '', isUnix = true): string =>
  write(toDate(value, isUnix), pattern)

/** Like `formatDate` but always in English, for the server. */
export const formatDateForceEn = (value: DateValue, pattern = '', isUnix = true): string =>
  write(toDate(value, isUnix).locale('en'), pattern)
