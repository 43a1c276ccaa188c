/*
 * Checks what is reported about the network and the server while both change. `server` stands in
 * for `fetch` and the timers are fake, so a test sets the server's answer, switches the network,
 * moves the clock and then reads `reports`. Moving the clock by 0 ms lets answers that are already
 * due arrive.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { setOnline } from '#/testing/setOnline'
import {
  fetchReachability,
  followReachability,
  type Reachability,
  tryLater,
  whenReachable,
} from './reachability'

const server = vi.fn<typeof fetch>()
const reports: Reachability[] = []
const latest = () => reports.at(-1)?.isInternetReachable
/**
 * Does nothing at first, so that the clean-up can call it even if no test has followed yet.
 */
let unfollow = () => {}

beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('fetch', server)
  // The reset also clears the count of calls, which two tests compare with exact numbers.
  server.mockReset().mockResolvedValue(new Response())
})

afterEach(() => {
  unfollow()
  reports.length = 0
  vi.useRealTimers()
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
})

const follow = async () => {
  unfollow = followReachability(state => reports.push(state))
  await vi.advanceTimersByTimeAsync(0)
}

test('says that the internet is reachable only once the server has answered', async () => {
  unfollow = followReachability(state => reports.push(state))
  expect(reports).toEqual([])
  // Null means that nothing is known yet, as opposed to false.
  expect((await fetchReachability()).isInternetReachable).toBeNull()
  await vi.advanceTimersByTimeAsync(0)
  expect(latest()).toBe(true)
})

test('follows the loss and the return of the network', async () => {
  await follow()
  setOnline(false)
  // The loss is reported at once, while the return below counts only after the server has
  // answered.
  expect(reports.at(-1)).toEqual({ isConnected: false, isInternetReachable: false, type: 'none' })
  setOnline(true)
  await vi.advanceTimersByTimeAsync(0)
  expect(latest()).toBe(true)
})

test('with a network but no way to the server, it checks again until the server answers', async () => {
  server.mockRejectedValue(new TypeError('Failed to fetch'))
  await follow()
  expect(reports.at(-1)).toMatchObject({ isConnected: true, isInternetReachable: false })
  // Even an error status proves that the server can be reached. This second request is the last:
  // another minute brings no third.
  server.mockResolvedValue(new Response(null, { status: 503 }))
  await vi.advanceTimersByTimeAsync(5000)
  expect(latest()).toBe(true)
  await vi.advanceTimersByTimeAsync(60_000)
  expect(server).toHaveBeenCalledTimes(2)
})

test('a late answer from before a change of the network is ignored', async () => {
  let answer = (_: Response) => {}
  // Holds the first request open until the network has gone. If its answer still counted, the
  // latest report would turn true.
  server.mockReturnValueOnce(new Promise(resolve => (answer = resolve)))
  await follow()
  setOnline(false)
  answer(new Response())
  await vi.advanceTimersByTimeAsync(0)
  expect(latest()).toBe(false)
})

// `wait` is the time after the change by which the call must have come. Neither case calls back at
// the start, although the server answers, and neither calls twice.
test.each<[name: string, change: () => void, wait: number]>([
  ['as soon as the server can be reached again', () => [false, true].forEach(setOnline), 0],
  ['after a while if it could be reached all the time', () => {}, 30_000],
])('`whenReachable` calls back %s', async (_, change, wait) => {
  const act = vi.fn()
  whenReachable(act)
  await vi.advanceTimersByTimeAsync(0)
  expect(act).not.toHaveBeenCalled()
  change()
  await vi.advanceTimersByTimeAsync(wait)
  expect(act).toHaveBeenCalledOnce()
  await vi.advanceTimersByTimeAsync(120_000)
  expect(act).toHaveBeenCalledOnce()
})

test('`tryLater` calls back after a pause, or if there is no network then, as soon as there is', async () => {
  const ask = vi.fn()
  tryLater(ask, 5000)
  vi.advanceTimersByTime(5000)
  expect(ask).toHaveBeenCalledOnce()

  setOnline(false)
  tryLater(ask, 5000)
  // Calling the returned function cancels this try, so the network's return raises the count from
  // 1 to 2, not to 3.
  tryLater(ask, 5000)()
  vi.advanceTimersByTime(60_000)
  expect(ask).toHaveBeenCalledOnce()
  setOnline(true)
  expect(ask).toHaveBeenCalledTimes(2)
  vi.advanceTimersByTime(60_000)
  expect(ask).toHaveBeenCalledTimes(2)
})

test('after unsubscribing, nothing is reported and no more checks are sent', async () => {
  server.mockRejectedValue(new TypeError('Failed to fetch'))
  await follow()
  unfollow()
  await vi.advanceTimersByTimeAsync(60_000)
  // Both the report and the request date from before `unfollow`, which the clean-up then calls a
  // second time.
  expect(reports).toHaveLength(1)
  expect(server).toHaveBeenCalledTimes(1)
})
