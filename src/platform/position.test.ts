/*
 * Checks how positions are read, followed and judged, by loading the position module into a new
 * page for a test and mocking what the browser offers there. The tests take the callbacks that the
 * module hands to `watchPosition` and call them themselves, so they decide when a position or an
 * error arrives. Fake timers and a mocked `fetch` must be in place before the page opens. The page
 * shares `localStorage` with the tests, so what one test leaves there could change the next.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { waitFor } from '#/testing/waitFor'
import { openTestPage } from '../../phone/testing/openTestPage'

/**
 * The page copies `fetch` from its parent once, while it loads. A spy set on the parent later
 * would not reach it, but new answers given to the same spy do.
 */
const SETTINGS = `<script id="settings" type="application/json">{"LOCATION_URL": "/car"}</script>
  <script>fetch = parent.fetch</script>`

/**
 * Lets fake timers of the test also drive the page, which otherwise has timers of its own.
 */
const TIMERS =
  '<script>for (const name of ["setTimeout", "clearTimeout"]) window[name] = parent[name]</script>'

const car = { latitude: 30, longitude: -40, speed: 12, accuracy: 5, isMock: false }

async function openPage(settings?: string) {
  const address = new URL('./position.ts', import.meta.url).href
  const { module, page, close } = await openTestPage<typeof import('./position')>(address, settings)
  return { ...module, service: module.positionService, page, navigator: page.navigator, close }
}

// Without the clearing, a precise position noted by one test would make `isPreciseAllowed` true in
// the next.
afterEach(() => {
  vi.restoreAllMocks()
  vi.useRealTimers()
  localStorage.clear()
})

test('reads and follows the position that the browser gives', async () => {
  const { service, navigator, close } = await openPage()
  const { geolocation } = navigator
  const found = { coords: car } as unknown as GeolocationPosition
  vi.spyOn(geolocation, 'getCurrentPosition').mockImplementation(onPosition => onPosition(found))
  expect(await service.read()).toEqual(car)

  const clearWatch = vi.spyOn(geolocation, 'clearWatch')
  // The position arrives before the id 7 is returned, so the module must cope with a callback
  // whose watch it cannot name yet.
  vi.spyOn(geolocation, 'watchPosition').mockImplementation(onPosition => {
    onPosition(found)
    return 7
  })
  const onPosition = vi.fn()
  service.follow(onPosition, () => {})()
  expect(onPosition).toHaveBeenCalledWith(car)
  expect(clearWatch).toHaveBeenCalledWith(7)
  close()
})

test('to confirm a position, the old watch is ended and a new one begun, unless the phone is still searching', async () => {
  const { service, navigator, close } = await openPage()
  const watches = new Map<number, PositionCallback>()
  let count = 0
  vi.spyOn(navigator.geolocation, 'watchPosition').mockImplementation(onPosition => {
    watches.set(++count, onPosition)
    return count
  })
  vi.spyOn(navigator.geolocation, 'clearWatch').mockImplementation(watch => watches.delete(watch))
  const onPosition = vi.fn()
  const stops = [1, 2].map(() => service.follow(onPosition, () => {}))
  // One call of a single watch reaches both followers, so they share it.
  watches.get(count)?.({ coords: car } as unknown as GeolocationPosition)
  expect(onPosition).toHaveBeenCalledTimes(2)

  // If `answered` is 1, the first `confirm` replaces watch 1 by watch 2. The second finds watch 2
  // still without a position and leaves it. Ending one follower keeps the watch for the other.
  const answered = count
  service.confirm()
  service.confirm()
  stops[0]?.()
  expect([...watches.keys()]).toEqual([answered + 1])

  // While a watch runs, its next position also answers `read`.
  const reading = service.read()
  watches.get(count)?.({ coords: car } as unknown as GeolocationPosition)
  expect(await reading).toEqual(car)
  stops[1]?.()
  expect(watches.size).toBe(0)
  close()
})

test('after a refusal a new watch begins once the driver allows it; after a mere loss the old one goes on', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const { service, navigator, close } = await openPage(TIMERS)
  const ask = vi.spyOn(navigator.permissions, 'query')
  const answer = (state: PermissionState) => ask.mockResolvedValue({ state } as PermissionStatus)
  const watch = vi.spyOn(navigator.geolocation, 'watchPosition').mockReturnValue(7)
  const fail = (code: number) => watch.mock.lastCall?.[1]?.({ code } as GeolocationPositionError)
  const onLoss = vi.fn()
  const stop = service.follow(() => {}, onLoss)

  // Code 2 means that the position is unavailable, code 1 that permission is denied. `onLoss` gets
  // `true` only for the latter.
  fail(2)
  await vi.advanceTimersByTimeAsync(60_000)
  expect(watch).toHaveBeenCalledOnce()
  fail(1)
  expect(onLoss.mock.calls).toEqual([[false], [true]])
  answer('denied')
  await vi.advanceTimersByTimeAsync(60_000)
  expect(watch).toHaveBeenCalledOnce()
  answer('granted')
  await vi.advanceTimersByTimeAsync(60_000)
  expect(watch).toHaveBeenCalledTimes(2)

  // Permission is still granted here, so only `stop` can keep a third watch from beginning.
  fail(1)
  stop()
  await vi.advanceTimersByTimeAsync(60_000)
  expect(watch).toHaveBeenCalledTimes(2)
  close()
})

test('on an iPhone a new watch begins only when the driver comes back, because it may ask him again', async () => {
  const { service, page, navigator, close } = await openPage(
    '<script>Object.defineProperty(navigator, "userAgent", { value: "Mozilla/5.0 (iPhone; CPU iPhone OS 17_5 like Mac OS X)" })</script>',
  )
  vi.spyOn(navigator.permissions, 'query').mockResolvedValue({ state: 'prompt' } as PermissionStatus)
  const watch = vi.spyOn(navigator.geolocation, 'watchPosition').mockReturnValue(7)
  const stop = service.follow(
    () => {},
    () => {},
  )
  watch.mock.lastCall?.[1]?.({ code: 1 } as GeolocationPositionError)
  service.confirm()
  expect(watch).toHaveBeenCalledOnce()
  page.document.dispatchEvent(new Event('visibilitychange'))
  await waitFor(() => expect(watch).toHaveBeenCalledTimes(2))
  stop()
  close()
})

test('beside the local back end, the position is that of the car that it drives', async () => {
  const drive = async () => Response.json(car)
  const switchedOff = async () => new Response('', { status: 503 })
  // The status is 200, but reading the body fails, so this covers an error that comes after the
  // headers.
  const cutShort = async () => new Response(new ReadableStream({ start: stream => stream.error() }))
  const ask = vi.spyOn(window, 'fetch').mockImplementation(drive)
  const { service, close } = await openPage(SETTINGS)
  expect(await service.read()).toEqual(car)
  expect(ask.mock.lastCall?.[0]).toBe('/car')
  ask.mockImplementationOnce(switchedOff)
  await expect(service.read()).rejects.toThrow()

  const onPosition = vi.fn()
  const onLoss = vi.fn()
  // Two failures in a row, of different kinds, count as one loss. After them the spy falls back to
  // `drive`, and the position arrives.
  ask.mockImplementationOnce(cutShort).mockImplementationOnce(switchedOff)
  const stop = service.follow(onPosition, onLoss)
  await waitFor(() => expect(onPosition).toHaveBeenCalledWith(car))
  expect(onLoss).toHaveBeenCalledOnce()
  stop()
  close()
})

test.each([
  { what: 'its positions get precise', found: [2000, 30], after: 0, answer: 30, isProof: true },
  { what: 'it only gives rough ones', found: [2000, 1000], after: 30_000, answer: undefined, isProof: false },
])('the phone searches for a precise position, and $what', async ({ found, after, answer, isProof }) => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const { findPrecise, isPreciseAllowed, page, navigator, close } = await openPage(TIMERS)
  const watch = vi.spyOn(navigator.geolocation, 'watchPosition').mockReturnValue(7)
  const isHidden = vi.spyOn(page.document, 'hidden', 'get').mockReturnValue(true)
  const look = (hides: boolean) => {
    isHidden.mockReturnValue(hides)
    page.document.dispatchEvent(new Event('visibilitychange'))
  }
  const onFound = vi.fn()
  findPrecise().then(position => onFound(position?.accuracy))
  // While the page is hidden, it gets no position, so that time does not count.
  await vi.advanceTimersByTimeAsync(60_000)
  look(false)
  await vi.advanceTimersByTimeAsync(20_000)
  // Hiding the page starts the count anew: 20,000 and 29,999 ms of visible time exceed 30,000
  // together, yet the search goes on.
  look(true)
  look(false)
  await vi.advanceTimersByTimeAsync(29_999)
  expect(onFound).not.toHaveBeenCalled()
  for (const accuracy of found)
    watch.mock.lastCall?.[0]({ coords: { ...car, accuracy } } as unknown as GeolocationPosition)
  // At most 1 ms is added: 29,999 + 1 reaches the limit of 30,000, where rough positions end in
  // `undefined`. With 0, only pending promises settle, so the precise position must have ended the
  // search by itself.
  await vi.advanceTimersByTimeAsync(Math.min(after, 1))
  expect(onFound).toHaveBeenCalledExactlyOnceWith(answer)
  expect(isPreciseAllowed()).toBe(isProof)
  close()
})

test('a precise position proves for a day that the driver allows it', async () => {
  const { service, isPreciseAllowed, isReliable, navigator, close } = await openPage()
  const read = vi.spyOn(navigator.geolocation, 'getCurrentPosition')
  read.mockImplementation(onPosition => onPosition({ coords: car } as unknown as GeolocationPosition))
  // An accuracy of 2000 m is reliable only once precise positions are known to be allowed, whereas
  // 5 m is reliable without that proof.
  expect([isPreciseAllowed(), isReliable({ accuracy: 2000 }), isReliable(car)]).toEqual([false, false, true])
  await service.read()
  expect([isPreciseAllowed(), isReliable({ accuracy: 2000 })]).toEqual([true, true])
  const noted = localStorage.getItem('last-precise-position')
  // Moves the noted time back by 24 hours instead of waiting. The module must read the note again
  // at the next call to notice.
  localStorage.setItem('last-precise-position', String(Number(noted) - 86_400_000))
  expect(isPreciseAllowed()).toBe(false)
  close()
})
