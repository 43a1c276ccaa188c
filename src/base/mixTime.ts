/** The server multiplies by the same number. */
const TIME_FACTOR = 3

const nineDigits = () => 100_000_000 + Math.floor(Math.random() * 900_000_000)

/** The time as the server reads it of each request: its later digits first, between random ones. */
export function mixTime(milliseconds: number): string {
  const time = String(milliseconds * TIME_FACTOR)
  return `${nineDigits()}${time.slice(6, 13)}${nineDigits()}${time.slice(0, 6)}${nineDigits()}`
}
