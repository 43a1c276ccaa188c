import dayjs from 'dayjs'
import { EditionConfig } from '#/config/edition/EditionConfig'

/** Unix seconds or milliseconds as a number or as text, a date text of the server, or a date. */
export type DateValue = number | string | Date | null | undefined

/** A Unix time beyond it can only be in milliseconds. */
const LAST_SECOND = 10_000_000_000

/** A Unix time as text. The date library would take it for a year. */
const UNIX_TIME = /^\d+$/

export const getDateFormat = (): string => EditionConfig.dateFormat || 'ddd, MMM DD'

export const getTimeFormat = (): string => EditionConfig.timeFormat || 'hh:mm A'

export const getDateTimeFormat = (): string => `${getDateFormat()} ${getTimeFormat()}`

/** Servers give Unix times in seconds or in milliseconds. */
export const toMilliseconds = (time: number): number => (time > LAST_SECOND ? time : time * 1000)

function toDate(value: DateValue, isUnix: boolean) {
  // The date library reads a missing value as the present moment, and a number made of it would be the year 1970.
  if (value === undefined || value === null || value === '') return dayjs(null)
  const isTime = isUnix || typeof value === 'number' || (typeof value === 'string' && UNIX_TIME.test(value))
  return dayjs(isTime ? toMilliseconds(Number(value)) : value)
}

/** The milliseconds of a date text or of a Unix time, as some services write the one and some the other; else no number. */
export const timeOf = (value: DateValue): number => toDate(value, false).valueOf()

const RIGHT_TO_LEFT = /[\p{sc=Arabic}\p{sc=Hebrew}]/u

/** Between these signs a text keeps its own order, whatever line it stands in: one without a translation is English. */
const apart = (text: string): string => (RIGHT_TO_LEFT.test(text) ? `\u2068${text}\u2069` : text)

const write = (date: dayjs.Dayjs, pattern: string): string =>
  date.isValid() ? apart(date.format((pattern || getDateTimeFormat()).replace('yyyy', 'YYYY'))) : ''

/** A point in time in the driver's language; nothing for what is no date. */
export const formatDate = (value: DateValue, pattern = '', isUnix = true): string =>
  write(toDate(value, isUnix), pattern)

/** The same in English, for the server. */
export const formatDateForceEn = (value: DateValue, pattern = '', isUnix = true): string =>
  write(toDate(value, isUnix).locale('en'), pattern)
