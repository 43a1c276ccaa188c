const LONGEST_ANSWER = 10_000

/**
 * The time of the server from which the application comes. The reply may come from a cache on the way; then its `Age`
 * header tells how old it is.
 */
export async function askServerTime(): Promise<number> {
  const { headers } = await fetch(location.origin, {
    method: 'HEAD',
    cache: 'no-store',
    signal: AbortSignal.timeout(LONGEST_ANSWER),
  })
  const time = Date.parse(headers.get('Date') ?? '') + Number(headers.get('Age')) * 1000
  if (Number.isNaN(time)) throw new Error('The server does not tell the time')
  return time
}
