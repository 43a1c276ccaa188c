import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { EventBus } from '#/core/EventBus'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { JobName } from '#/core/store/jobNames'
import { setSessionField, setTripField, store } from '#/core/store/store'
import { stopMQTTService } from '#/live/channel/stopMQTTService'
import { receiveLine } from '#/live/events/chatLines'
import { SupportChat } from '#/live/events/SupportChat'
import { loseJob } from '#/live/inHand/parting'
import { readLists } from '#/live/inHand/readLists'
import { DriverHomeApi } from '#/net/clients/DriverHomeApi'
import { cancel, cancelThose, onTap, schedule, show } from '#/platform/localNotifications'
import { phoneSwitches } from '#/platform/phoneSwitches'
import { getToken, onMessage, onTokenRefresh, type PushMessage } from '#/platform/push'
import { untilLoaded } from '#/platform/untilLoaded'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { handleRedirection } from './handleRedirection'
import { endJobNotices, endTopic } from './notices'
import {
  createScheduleNotification,
  sendNotification,
  setupPushNotification,
} from './PushNotificationHandler'
import { CANCEL_SOUND, RequestSoundPlayer } from './RequestSoundPlayer'
import { receivePushMessage } from './receivePushMessage'

vi.mock('#/platform/push', { spy: true })
vi.mock('#/platform/localNotifications', { spy: true })
vi.mock('./handleRedirection', { spy: true })
vi.mock('#/live/channel/stopMQTTService', { spy: true })

const post = vi.spyOn(EventBus, 'post')
const changeStatus = vi.spyOn(DriverHomeApi, 'makeDriverOnlineOffline')

const receive = (message: PushMessage) => vi.mocked(onMessage).mock.lastCall?.[0](message)

beforeEach(() => {
  vi.clearAllMocks()
  vi.useFakeTimers({ now: 1_800_000_000_000 })
  vi.mocked(getToken).mockResolvedValue('first')
  changeStatus.mockReturnValue(undefined as never)
  setupPushNotification(receivePushMessage)
})
afterEach(() => vi.useRealTimers())

test.each(['android', 'ios'] as const)(
  'the session has the latest push token, even if the driver (%s) allows notifications late',
  async system => {
    Object.assign(phoneSwitches, {
      system,
      permissions: { 'android.permission.POST_NOTIFICATIONS': 'denied' },
    })
    onTestFinished(() => void Object.assign(phoneSwitches, { system: undefined, permissions: {} }))
    store.dispatch(setSessionField('fcmToken', undefined))
    setupPushNotification(receivePushMessage)
    await vi.advanceTimersByTimeAsync(0)
    expect(store.getState().session.fcmToken).toBe('first')
    vi.mocked(onTokenRefresh).mock.lastCall?.[0]('second')
    expect(store.getState().session.fcmToken).toBe('second')
  },
)

test.each([
  [{ type: 'admin', title: 'News', message: 'New prices' }, 'News', 'New prices'],
  [{ type: 'admin', text: 'New prices', send_time: '1799999821' }, 'Sample Driver', 'New prices'],
  [{ type: 'luggage_change', message: 'Late', send_time: '1799999820' }, undefined, undefined],
])('a push message is only shown if it is not too old: %j', (data, title, message) => {
  receive({ id: '5', data })
  expect(vi.mocked(show).mock.lastCall).toEqual(
    title && [{ id: '5', channelId: '102', title, message, data }],
  )
})

test('a new push message is also shown on a phone whose clock is ahead', () => {
  store.dispatch(setTripField('clockAhead', 600_000))
  receive({ data: { type: 'admin', message: 'New prices', send_time: '1799999300' } })
  store.dispatch(setTripField('clockAhead', undefined))
  expect(show).toHaveBeenCalledTimes(1)
})

test.each([
  [{ type: 'destination_change' }, 'destination_change', {}],
  [{ type: 'luggage_change', send_time: '1' }, 'luggage_change', {}],
  [{ type: 'del_admin_cancelled', data: '{"id":5}' }, 'DELonAdminCancel', { id: 5 }],
  [{ type: 'vehicletype_change', data: '{"id":5}' }, 'vehicletype_change', { id: 5 }],
  [{ type: 'r_vehicletype_change', data: '{"id":5}' }, 'r_vehicletype_change', { id: 5 }],
  [{ type: 'driver_change', data: '{"id":5}' }, 'driver_change', { id: 5 }],
])('a push message is posted to the screens: %j', (data, key, record) => {
  receive({ data })
  expect(post.mock.calls).toEqual([[key, record]])
})

test('an order that the company has cancelled is dropped even if none of its screens is open', async () => {
  const cancel = (id: number) =>
    receive({ data: { type: 'del_admin_cancelled', data: JSON.stringify({ details: { id } }) } })
  store.dispatch(setTripField('trip', { id: 5 }))
  store.dispatch(setTripField('currentTrip', { id: 5, type: 7, status: 4 }))
  cancel(6)
  await vi.dynamicImportSettled()
  expect(store.getState().trip.currentTrip.id).toBe(5)
  cancel(5)
  await expect.poll(() => store.getState().trip.currentTrip.id).toBeUndefined()
})

test.each<[type: string, news: { trip_id?: string }, job: JobName]>([
  ['del_admin_cancelled', { details: { id: 61 } } as object, { type: 7, id: 61 }],
  ['driver_change', { trip_id: '62' }, { type: 2, id: 62 }],
  ['driver_change', { parcel_id: 63 } as object, { type: 8, id: 63 }],
])(
  'the driver is told once of a lost job, by the push message "%s" with %j or by the phone, and hears one beep',
  (type, news, job) => {
    const play = vi.spyOn(RequestSoundPlayer, 'playSound').mockReturnValue(() => {})
    const push = (wasShown = false) =>
      receive({ id: '5', data: { type, message: 'Gone', data: JSON.stringify(news) }, wasShown })
    push()
    loseJob(job)
    loseJob(job)
    expect(show).toHaveBeenCalledOnce()
    expect(play).toHaveBeenCalledExactlyOnceWith(CANCEL_SOUND)

    vi.advanceTimersByTime(60_000)
    loseJob(job)
    push()
    loseJob(job)
    expect(show).toHaveBeenCalledTimes(2)
    expect(play).toHaveBeenCalledTimes(2)

    // The service worker has shown its notice in place of the phone's, or beside it if it does not know the job's service.
    const [own] = vi.mocked(show).mock.lastCall ?? []
    push(true)
    if (news.trip_id) expect(cancel).toHaveBeenCalledExactlyOnceWith('lost//62')
    else expect(show).toHaveBeenLastCalledWith({ ...own, onlyAlertOnce: true })
  },
)

test('after a push message without a text, the phone itself tells the driver of the lost job', () => {
  receive({ data: { type: 'driver_change', data: '{"cargo_id":64}' } })
  vi.mocked(show).mockClear()
  loseJob({ type: 9, id: 64 })
  expect(show).toHaveBeenCalledOnce()
})

test('a push message that was already shown still has its effect, but is not shown again', () => {
  receive({ data: { type: 'luggage_change', message: 'One more bag' }, wasShown: true })
  expect(post.mock.calls).toEqual([['luggage_change', {}]])
  expect(show).not.toHaveBeenCalled()
})

test('a notice about the trip that the driver is looking at disappears when he has had time to read it', () => {
  const route = vi.spyOn(NavigationService, 'getRoute').mockReturnValue({ key: '', name: 'OnTrip' })
  onTestFinished(() => route.mockRestore())
  store.dispatch(setTripField('currentTrip', { id: 8, type: 1 }))
  const notice = { id: '5', data: { type: 'luggage_change', message: 'One more bag' } }
  receive(notice)
  const isEnded = () => !!vi.mocked(cancelThose).mock.lastCall?.[0](notice)
  expect(isEnded()).toBe(false)
  vi.advanceTimersByTime(10_000)
  expect(isEnded()).toBe(true)
})

test("the platform's notice of a request stays until the driver has answered", () => {
  const isEnded = () => !!vi.mocked(cancelThose).mock.lastCall?.[0]({ id: '124', data: { type: 'request' } })
  const request = { id: 8, type: 7, status: 1, body: {} } as const
  store.dispatch(setTripField('newTripRequest', request))
  endTopic('link')
  expect(isEnded()).toBe(false)
  store.dispatch(setTripField('newTripRequest', {}))
  endJobNotices(request, 'look')
  expect(isEnded()).toBe(true)
})

test('of the notices of lost jobs the latest five stay, whoever has shown them, and no others are touched', () => {
  const pushed = { type: 'driver_change', data: '{"parcel_id":4}' }
  const shown = [
    { id: 'open/1/', timestamp: 1 },
    ...[30, 10, 70, 60, 40, 50].map(timestamp => ({ id: `lost/8/${timestamp}`, timestamp })),
    { id: '5', data: pushed, timestamp: 20 },
  ]
  loseJob({ type: 8, id: 91 })
  const [isMeant] = vi.mocked(cancelThose).mock.lastCall ?? []
  const ended = shown.filter(notice => isMeant?.(notice, shown))
  expect(ended.map(({ timestamp }) => timestamp)).toEqual([10, 20])
})

test("a rider's message is added to the chat with its notice, and needs no notice if the live link has brought it before", () => {
  const data = JSON.stringify({ message: 'At the gate', driver_id: 31, trip_id: 8 })
  receive({ id: '5', data: { type: 'chat', message: 'At the gate', data } })
  expect(show).toHaveBeenCalledOnce()
  expect(store.getState().chats.chats).toMatchObject([
    { text: 'At the gate', user: { _id: '31' }, tripId: 8 },
  ])

  receiveLine({ tripId: 8, sender: '31', text: 'Hello?' }, 'link')
  const again = JSON.stringify({ message: 'Hello?', driver_id: 31, trip_id: 8 })
  receive({ id: '6', data: { type: 'chat', data: again }, wasShown: true })
  expect(cancel).toHaveBeenCalledExactlyOnceWith('chat//8')
  expect(store.getState().chats.chats).toHaveLength(2)
})

test('an answer from support is passed to the support chat if the edition has one', async () => {
  const announce = vi.spyOn(SupportChat, 'announce').mockReturnValue()
  const answer = { id: '5', data: { source: 'support_chat', type: 'destination_change', message: 'Hello' } }
  receive(answer)
  expect(post).toHaveBeenCalledOnce()
  expect(show).toHaveBeenCalledOnce()

  Object.assign(EditionConfig, { freshchatConfigs: { APP_ID: 'id', APP_KEY: 'key' } })
  onTestFinished(() => void Object.assign(EditionConfig, { freshchatConfigs: undefined }))
  receive(answer)
  await expect.poll(() => announce.mock.lastCall?.[0]).toMatchObject(answer)
  expect(post).toHaveBeenCalledOnce()
  expect(show).toHaveBeenCalledOnce()
})

test('a push message whose record cannot be read is not posted', () => {
  vi.spyOn(console, 'warn').mockReturnValue()
  receive({ data: { type: 'driver_change', data: '{' } })
  receive({ data: { type: 'driver_change' } })
  expect(post).not.toHaveBeenCalled()
})

test('a tap opens the screen of the notification, but does not repeat its effect', () => {
  vi.mocked(onTap).mock.lastCall?.[0]({ id: '5', data: { type: 'luggage_change' } })
  expect(handleRedirection).toHaveBeenCalledWith({
    id: '5',
    data: { type: 'luggage_change' },
    userInteraction: true,
  })
  expect(post).not.toHaveBeenCalled()
  expect(show).not.toHaveBeenCalled()
})

test.each(['account_blocked', 'primary_vehicle_type_changed'])(
  'after "%s", the driver is only shown as offline once the server has agreed',
  async type => {
    const reset = vi.spyOn(NavigationService, 'reset')
    const hide = vi.spyOn(ProgressDialog, 'hide')
    store.dispatch(setSessionField('user', { id: 7 }))
    store.dispatch(setSessionField('isOnline', true))
    store.dispatch(setSessionField('HomeArray', [{ service_type_id: 1 }]))
    receive({ data: { type } })
    await expect.poll(() => changeStatus.mock.calls.length).toBe(1)
    const [change, onSuccess, onError] = changeStatus.mock.lastCall ?? []
    expect(change).toEqual({ status: 0, driver_id: 7 })

    onError?.('Not now')
    expect(hide).toHaveBeenCalledOnce()
    expect(store.getState().session.isOnline).toBe(true)
    expect(stopMQTTService).not.toHaveBeenCalled()

    onSuccess?.()
    expect(store.getState().session).toMatchObject({ isOnline: false, HomeArray: [], queue_id: 0 })
    expect(hide).toHaveBeenCalledTimes(2)
    expect(reset).toHaveBeenCalledWith('Home')
    expect(stopMQTTService).toHaveBeenCalled()
  },
)

test('a push message for a driver who has signed out takes nobody offline', async () => {
  changeStatus.mockClear()
  store.dispatch(setSessionField('user', {}))
  receive({ data: { type: 'account_blocked' } })
  await untilLoaded(() => import('#/live/channel/goOffline'))
  await readLists()
  expect(changeStatus).not.toHaveBeenCalled()
  store.dispatch(setSessionField('user', { id: 7 }))
  receive({ data: { type: 'account_blocked' } })
  await expect.poll(() => changeStatus.mock.calls.length).toBe(1)
  await readLists()
  expect(changeStatus).toHaveBeenCalledOnce()
})

test('a scheduled notification has the data of its trip', () => {
  const trip = { tripId: '8', type: 'Sreminder' }
  createScheduleNotification({ message: 'Your next trip', date: '2099-01-15T09:00:00Z', tripInfo: trip })
  const [notification, time] = vi.mocked(schedule).mock.lastCall ?? []
  expect(notification).toMatchObject({ message: 'Your next trip', data: trip })
  expect(time).toBe(Date.UTC(2099, 0, 15, 9))
})

test('notifications without an id replace each other', () => {
  sendNotification({ message: 'The order is ready' })
  sendNotification({ message: 'The order is cancelled' })
  const [first, second] = vi.mocked(show).mock.calls.map(([{ id }]) => id)
  expect(first).toBe(second)
})
