/** The server uses the same factor to check the time. */
const TIME_FACTOR = 3

const nineDigits = () => 100_000_000 + Math.floor(Math.random() * 900_000_000)

/** The time as the server expects it in each request: the last digits first, with random digits around both parts. */
export function mixTime(milliseconds: number): string {
  const time = String(milliseconds * TIME_FACTOR)
  return `${nineDigits()}${time.slice(6, 13)}${nineDigits()}${time.slice(0, 6)}${nineDigits()}`
}
