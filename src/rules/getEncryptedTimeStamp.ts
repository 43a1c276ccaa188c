import { serverTime } from './serverTime'

/** The server multiplies by the same number. */
const TIME_FACTOR = 3

const nineDigits = () => 100_000_000 + Math.floor(Math.random() * 900_000_000)

/**
 * A new value for the `validation` header: the time, its later digits first, between random ones. A server may refuse what
 * seems to come from another hour.
 */
export function getEncryptedTimeStamp(): string {
  const time = String(serverTime() * TIME_FACTOR)
  return `${nineDigits()}${time.slice(6, 13)}${nineDigits()}${time.slice(0, 6)}${nineDigits()}`
}
