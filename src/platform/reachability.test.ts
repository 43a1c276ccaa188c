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
let unfollow = () => {}

beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('fetch', server)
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
  expect((await fetchReachability()).isInternetReachable).toBeNull()
  await vi.advanceTimersByTimeAsync(0)
  expect(latest()).toBe(true)
})

test('follows the loss and the return of the network', async () => {
  await follow()
  setOnline(false)
  expect(reports.at(-1)).toEqual({ isConnected: false, isInternetReachable: false, type: 'none' })
  setOnline(true)
  await vi.advanceTimersByTimeAsync(0)
  expect(latest()).toBe(true)
})

test('a network that leads nowhere is tried again until it does', async () => {
  server.mockRejectedValue(new TypeError('Failed to fetch'))
  await follow()
  expect(reports.at(-1)).toMatchObject({ isConnected: true, isInternetReachable: false })
  server.mockResolvedValue(new Response(null, { status: 503 }))
  await vi.advanceTimersByTimeAsync(5000)
  expect(latest()).toBe(true)
  await vi.advanceTimersByTimeAsync(60_000)
  expect(server).toHaveBeenCalledTimes(2)
})

test('a slow answer from before a change does not count', async () => {
  let answer = (_: Response) => {}
  server.mockReturnValueOnce(new Promise(resolve => (answer = resolve)))
  await follow()
  setOnline(false)
  answer(new Response())
  await vi.advanceTimersByTimeAsync(0)
  expect(latest()).toBe(false)
})

test.each<[name: string, change: () => void, wait: number]>([
  ['as soon as there is one again', () => [false, true].forEach(setOnline), 0],
  ['after a while where there was one all the time', () => {}, 30_000],
])('what needs the server goes on once there is a way to it: %s', async (_, change, wait) => {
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

test('a question is repeated after a pause, and without a network once there is one', async () => {
  const ask = vi.fn()
  tryLater(ask, 5000)
  vi.advanceTimersByTime(5000)
  expect(ask).toHaveBeenCalledOnce()

  setOnline(false)
  tryLater(ask, 5000)
  tryLater(ask, 5000)()
  vi.advanceTimersByTime(60_000)
  expect(ask).toHaveBeenCalledOnce()
  setOnline(true)
  expect(ask).toHaveBeenCalledTimes(2)
  vi.advanceTimersByTime(60_000)
  expect(ask).toHaveBeenCalledTimes(2)
})

test('nobody who has stopped listening hears anything, and nothing is sent for him', async () => {
  server.mockRejectedValue(new TypeError('Failed to fetch'))
  await follow()
  unfollow()
  await vi.advanceTimersByTimeAsync(60_000)
  expect(reports).toHaveLength(1)
  expect(server).toHaveBeenCalledTimes(1)
})
