import { PermissionsAndroid } from 'react-native'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import {
  cancel,
  cancelAll,
  cancelThose,
  createChannel,
  getScheduled,
  onTap,
  schedule,
  show,
} from './localNotifications'
import type { LocalNotification } from './notificationTray'
import { phoneSwitches } from './phoneSwitches'
import { soundFile } from './soundFile'

vi.mock('./soundFile', { spy: true })

const notification: LocalNotification = { id: '777', channelId: '102', title: 'Rider', message: 'I am here' }
const tray = page.getByRole('region', { name: 'Notifications' })
const texts = () =>
  tray
    .getByRole('button', { name: /Rider|Trip/ })
    .elements()
    .map(({ textContent }) => textContent)

beforeEach(() => {
  // Otherwise a notice folds away after some seconds, perhaps before a test has touched it.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  phoneSwitches.permissions[PermissionsAndroid.PERMISSIONS.POST_NOTIFICATIONS] = 'denied'
})
afterEach(async () => {
  vi.useRealTimers()
  await cancelAll()
})

test('a notification replaces the earlier one with its id, and stays until it is cancelled', async () => {
  show(notification)
  show({ ...notification, id: '4654', title: 'Trip', message: 'New request' })
  await show({ ...notification, message: 'Where are you?' })
  expect(texts()).toEqual(['Rider Where are you?'])
  await tray.getByRole('button', { name: '+1' }).click()
  expect(texts()).toEqual(['Rider Where are you?', 'Trip New request'])
  show(notification)
  await cancel('777')
  expect(texts()).toEqual(['Trip New request'])
})

test('all notifications can be cancelled at once, scheduled ones included', async () => {
  schedule({ ...notification, id: '5900' }, Date.now() + 60_000)
  await show(notification)
  expect(getScheduled()).toHaveLength(1)
  await cancelAll()
  expect(getScheduled()).toEqual([])
  await expect.element(tray).not.toBeInTheDocument()
})

test('a tap removes the notification and hands its data to the listener', async () => {
  const tapped = vi.fn()
  const release = onTap(tapped)
  await show({ ...notification, data: { type: 'chat' } })
  await tray.getByRole('button', { name: 'Rider I am here' }).click()
  expect(tapped.mock.calls).toEqual([[{ id: '777', data: { type: 'chat' } }]])
  await expect.element(tray).not.toBeInTheDocument()
  release()
})

test('the driver can dismiss a notification unless it is ongoing', async () => {
  await show({ ...notification, ongoing: true })
  await expect.element(tray.getByRole('button', { name: 'Dismiss' })).not.toBeInTheDocument()
  await show(notification)
  await tray.getByRole('button', { name: 'Dismiss' }).click()
  await expect.element(tray).not.toBeInTheDocument()
})

test('whoever removes notifications hears which ones the page shows, and when each of them came', async () => {
  for (const id of ['1', '2', '3']) await show({ ...notification, id, data: { type: id } })
  await tray.getByRole('button', { name: '+2' }).click()
  await tray.getByRole('button', { name: 'Dismiss' }).last().click()
  const heard = vi.fn((_notice, shown) => shown[0] === _notice)
  await cancelThose(heard)
  expect(heard.mock.calls.map(([notice]) => notice)).toMatchObject([
    { id: '2', data: { type: '2' }, timestamp: expect.any(Number) },
    { id: '3', data: { type: '3' }, timestamp: expect.any(Number) },
  ])
  expect(texts()).toHaveLength(1)
})

test('notifications fold away after a moment, and a touch on the handle brings them back', async () => {
  await show(notification)
  vi.advanceTimersByTime(10_000)
  const text = tray.getByText('I am here')
  await expect.element(text).not.toBeVisible()
  await tray.getByRole('button', { name: 'Notifications: 1' }).click()
  await expect.element(text).toBeVisible()
})

test('the job number at the end of a notice can be read without opening it', async () => {
  await show({
    ...notification,
    title: document.title,
    message: 'This is reminder for your scheduled ride. #5001',
  })
  const notice = tray.getByRole('button', { name: /#5001/ }).element()
  expect(notice.scrollWidth).toBeLessThanOrEqual(notice.clientWidth)
  expect(notice.scrollHeight).toBeLessThanOrEqual(notice.clientHeight)
})

test('in a right-to-left language, an English message still runs from left to right', async () => {
  document.documentElement.dir = 'rtl'
  await show({ ...notification, title: 'السائق' })
  expect(getComputedStyle(tray.getByRole('button', { name: 'I am here' }).element()).direction).toBe('ltr')
  await show({ ...notification, message: 'أنا هنا' })
  expect(getComputedStyle(tray.getByRole('button', { name: 'أنا هنا' }).element()).direction).toBe('rtl')
  document.documentElement.dir = ''
})

test("a notification plays its channel's sound, or that of another channel if it names it", async () => {
  const played: string[] = []
  let isRinging = false
  vi.mocked(soundFile).mockImplementation(name => ({
    load() {},
    play: () => played.push(name),
    stop() {},
    isPlaying: () => isRinging,
  }))
  const channel = { name: '', description: '', vibrates: true }
  createChannel({ ...channel, id: '102', soundName: 'default' })
  createChannel({ ...channel, id: '103', soundName: 'broadcast_sound' })
  await show(notification)
  await show({ ...notification, channelId: '103' })
  expect(played.splice(0)).toEqual(['broadcast_sound.mp3'])
  await show({ ...notification, soundName: '../api/anything' })
  await show({ ...notification, soundName: 'broadcast_sound' })
  expect(played.splice(0)).toEqual(['broadcast_sound.mp3'])
  // A request that rings with the same sound rings on.
  isRinging = true
  await show({ ...notification, soundName: 'broadcast_sound' })
  expect(played).toEqual([])
})

test('a scheduled notification shows at its time, even weeks later, unless it is cancelled', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] })
  const inDays = (days: number) => Date.now() + days * 86_400_000
  schedule(notification, inDays(40))
  schedule({ ...notification, id: '4654', title: 'Trip' }, inDays(1))
  cancel('4654')
  vi.advanceTimersByTime(39 * 86_400_000)
  await cancel('none')
  expect(texts()).toEqual([])
  vi.advanceTimersByTime(86_400_000)
  await cancel('none')
  expect(texts()).toEqual(['Rider I am here'])
})
