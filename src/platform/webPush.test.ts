/*
 * Drives the push module through its real code against a faked browser: a fake push manager,
 * permission and `fetch` stand in for everything outside it. Each test changes one of these,
 * raises the event that the browser would raise, and then lets the queued turns run by advancing
 * the fake clock. The mocks are shared by all tests, so their calls are cleared and their answers
 * set anew before each one.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { RunSettings } from '#/base/BuildSettings'
import { findWorker } from './serviceWorker'

vi.mock('./serviceWorker', { spy: true })

const subscription = { endpoint: 'https://push.example/7', keys: { p256dh: 'p', auth: 'a' } }
const token = JSON.stringify(subscription)
const unsubscribe = vi.fn()
const pushManager = { subscribe: vi.fn(), getSubscription: async () => ({ unsubscribe }) }
const permission = new EventTarget()
const isAllowed = vi.spyOn(Notification, 'permission', 'get')
const post = vi.spyOn(window, 'fetch')
const told = () => post.mock.calls.map(([address, request]) => [address, JSON.parse(String(request?.body))])

let webPush: typeof import('./webPush').webPush

beforeEach(async () => {
  // The module keeps its token, topics and queue in module variables. A new query makes a new
  // module address, so each test starts with these empty.
  const fresh = `${new URL('./webPush.ts', import.meta.url)}?start=${crypto.randomUUID()}`
  webPush = (await import(/* @vite-ignore */ fresh)).webPush
  vi.useFakeTimers()
  vi.clearAllMocks()
  Object.assign(RunSettings, { PUSH_URL: '/topics', PUSH_PUBLIC_KEY: 'key' })
  vi.mocked(findWorker).mockResolvedValue({ pushManager } as never)
  vi.spyOn(navigator.permissions, 'query').mockResolvedValue(permission as PermissionStatus)
  pushManager.subscribe.mockResolvedValue(subscription)
  isAllowed.mockReturnValue('granted')
  post.mockImplementation(async () => new Response())
})
afterEach(() => vi.useRealTimers())

test('once notifications are allowed, the subscription is the token and the platform gets each topic once', async () => {
  isAllowed.mockReturnValue('default')
  const listener = vi.fn()
  webPush.listen(listener)
  webPush.subscribe('900_drivers')
  await vi.advanceTimersByTimeAsync(0)
  expect(pushManager.subscribe).not.toHaveBeenCalled()

  isAllowed.mockReturnValue('granted')
  permission.dispatchEvent(new Event('change'))
  // The permission event and this call each queue a turn. The second finds the same token and the
  // topic already told, hence one listener call and one request below.
  webPush.subscribe('900_drivers')
  await vi.advanceTimersByTimeAsync(0)
  expect(pushManager.subscribe).toHaveBeenCalledWith({ userVisibleOnly: true, applicationServerKey: 'key' })
  expect(listener.mock.calls).toEqual([[{ token }]])
  expect(told()).toEqual([['/topics', { token, topic: '900_drivers' }]])
  webPush.leave()
  await vi.advanceTimersByTimeAsync(0)
  expect(unsubscribe).toHaveBeenCalledOnce()
})

test('a subscription that the browser has lost is replaced when the driver comes back, once it may be', async () => {
  const listener = vi.fn()
  webPush.listen(listener)
  await vi.advanceTimersByTimeAsync(0)
  pushManager.subscribe.mockResolvedValue({ endpoint: 'https://push.example/8' })
  // The single rejection is used up first, so the first attempt after the return fails and the
  // next one gets endpoint 8.
  pushManager.subscribe.mockRejectedValueOnce(new DOMException('', 'NotAllowedError'))
  document.dispatchEvent(new Event('visibilitychange'))
  await vi.advanceTimersByTimeAsync(0)
  expect(listener).toHaveBeenCalledExactlyOnceWith({ token })
  // A dispatched click does not count as a real touch for the browser, so the activation is faked.
  // The clock stands still, so the new token comes from the click and not from the 30-second
  // retry.
  vi.spyOn(navigator.userActivation, 'isActive', 'get').mockReturnValue(true)
  window.dispatchEvent(new Event('click'))
  await vi.advanceTimersByTimeAsync(0)
  expect(listener).toHaveBeenLastCalledWith({ token: '{"endpoint":"https://push.example/8"}' })
})

test('a subscription with an old key is replaced, and a topic that the platform refused is sent again', async () => {
  pushManager.subscribe.mockRejectedValueOnce(new DOMException('', 'InvalidStateError'))
  post.mockResolvedValueOnce(new Response('', { status: 502 }))
  webPush.subscribe('900_drivers')
  webPush.listen(() => {})
  // The refused topic is sent again after 30 seconds. The remaining time shows that nothing is
  // sent a third time.
  await vi.advanceTimersByTimeAsync(120_000)
  expect(unsubscribe).toHaveBeenCalledOnce()
  expect(told()).toHaveLength(2)
})
