import { AppState, DeviceEventEmitter } from 'react-native'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { EventBus } from '#/core/EventBus'
import { OnlineHoursStore } from '#/core/hours/OnlineHoursStore'
import { setSessionField, setTripField, store } from '#/core/store/store'
import { dispatchLiveEvent } from '#/live/events/dispatchLiveEvent'
import { endTopic, tell } from '#/live/notifications/notices'
import { Mqtt, type MqttNativeEvents, NATIVE_EVENTS } from '#/platform/Mqtt'
import { restartMqttService, startMQTTService, subscribedMQTTTopic } from './LiveChannelService'
import { liveState } from './liveState'
import { publishIfConnected } from './peerMessages'

vi.mock('#/live/events/dispatchLiveEvent', async original => ({
  ...(await original<typeof import('#/live/events/dispatchLiveEvent')>()),
  dispatchLiveEvent: vi.fn(),
}))
vi.mock('#/live/notifications/notices', { spy: true })

const hours = {
  getLast: vi.spyOn(OnlineHoursStore, 'getLastOnlineHoursTimestamp'),
  open: vi.spyOn(OnlineHoursStore, 'addOnlineEntry'),
  close: vi.spyOn(OnlineHoursStore, 'addOfflineEntry'),
}
const phone = {
  connect: vi.spyOn(Mqtt, 'connect'),
  disconnect: vi.spyOn(Mqtt, 'disconnect'),
  isConnected: vi.spyOn(Mqtt, 'isConnected'),
  publish: vi.spyOn(Mqtt, 'publish'),
}
const post = vi.spyOn(EventBus, 'post')
const NOW = new Date('2026-03-10T08:00:00Z')

const emit = <Name extends keyof MqttNativeEvents>(event: Name, data: MqttNativeEvents[Name]) =>
  DeviceEventEmitter.emit(NATIVE_EVENTS, { event, data })

const receive = (eventName: string, body: unknown, topic = 'users/900/7') =>
  emit('message', { topic, data: JSON.stringify({ eventName, body: JSON.stringify(body) }) })

const goToBackground = (isHidden: boolean) =>
  vi.spyOn(AppState, 'currentState', 'get').mockReturnValue(isHidden ? 'background' : 'active')

const setOnline = (isOnline: boolean) => store.dispatch(setSessionField('isOnline', isOnline))

beforeEach(() => {
  vi.resetAllMocks()
  vi.useFakeTimers({ now: NOW })
  phone.connect.mockReturnValue()
  phone.disconnect.mockReturnValue()
  phone.isConnected.mockResolvedValue(true)
  phone.publish.mockResolvedValue()
  hours.getLast.mockResolvedValue(0)
  hours.open.mockResolvedValue(undefined)
  hours.close.mockResolvedValue()
  liveState.onlineHoursStamp = 0
  liveState.isLossTold = false
  store.dispatch(setSessionField('user', { id: 7 }))
  store.dispatch(setSessionField('company', { company_id: 900 }))
  store.dispatch(setSessionField('HomeArray', [{ service_type_id: 1 }, { service_type_id: 8 }]))
  store.dispatch(setSessionField('is_logged_in', true))
  store.dispatch(setTripField('currentTrip', {}))
  setOnline(true)
  goToBackground(false)
})
afterEach(() => vi.useRealTimers())

/** Starts the channel and returns the options with which the link was opened. */
async function start() {
  startMQTTService()
  await vi.advanceTimersByTimeAsync(0)
  return JSON.parse(phone.connect.mock.lastCall?.[0] ?? '')
}

test("the link is opened with the driver's data and with the message to send if it breaks", async () => {
  store.dispatch(setTripField('trip', { id: 55 }))
  const time = NOW.getTime() / 1000
  expect(await start()).toEqual({
    uri: expect.stringMatching(/^ssl:\/\/.+:8883$/),
    autoReconnect: true,
    client_id: `7_900_${time}`,
    username: '',
    password: '',
    willtopic: 'local_disconnect',
    willMsg: '{"user_id":7,"user_type":"2","company_id":900}',
    willQos: 1,
    keepAlive: 30,
    user_id: 7,
    company_id: 900,
    auth: false,
    connectionTimeout: 30,
    service_type: '1,8',
    user_type: 2,
    trip_id: 55,
    is_live: false,
  })

  store.dispatch(setSessionField('user', {}))
  store.dispatch(setSessionField('company', {}))
  store.dispatch(setTripField('trip', {}))
  expect(await start()).toMatchObject({
    client_id: String(time),
    user_id: -1,
    company_id: '1',
    trip_id: '-1',
  })
})

test('the link is opened even if its state cannot be read', async () => {
  phone.isConnected.mockRejectedValue(new Error('Gone'))
  expect(await start()).toMatchObject({ user_id: 7 })
})

test('each event from the inbox is posted and dispatched once, even if several screens have started the channel', async () => {
  await start()
  await start()
  receive('onUserCancel', { trip_id: 5 })
  expect(post.mock.calls).toEqual([['onUserCancel', { trip_id: 5 }]])
  expect(dispatchLiveEvent).toHaveBeenCalledExactlyOnceWith({
    eventName: 'onUserCancel',
    body: { trip_id: 5 },
  })
  expect(post.mock.invocationCallOrder[0]).toBeLessThan(
    vi.mocked(dispatchLiveEvent).mock.invocationCallOrder[0] ?? 0,
  )
})

test('of late events, only requests and what riders have said are used. For all others, the phone asks the server', async () => {
  await start()
  const late = (eventName: string, body: object) =>
    emit('message', {
      topic: 'users/900/7',
      data: JSON.stringify({ eventName, body: JSON.stringify(body) }),
      age: 9000,
    })
  late('onUserCancel', { trip_id: 5 })
  late('DLonBroadcastRequest', {})
  expect(post).not.toHaveBeenCalled()
  late('onNewRequest', { trip: { trip_id: 6 } })
  late('ReceiveMessage', { message: 'Hi' })
  late('CancelLuggageChange', {})
  expect(vi.mocked(dispatchLiveEvent).mock.calls).toMatchObject([
    [{ eventName: 'onNewRequest', age: 9000 }],
    [{ eventName: 'ReceiveMessage', age: 9000 }],
    [{ eventName: 'CancelLuggageChange', age: 9000 }],
  ])
  post.mockClear()
  await vi.advanceTimersByTimeAsync(1000)
  expect(post.mock.calls).toEqual([['catch_up', {}]])
})

test('a message from outside cannot fake an event that only the phone itself posts', async () => {
  await start()
  for (const key of ['gps_changed', 'location_ismock', 'current_location', 'MqttConnect']) receive(key, {})
  expect(post).not.toHaveBeenCalled()
})

test('messages that cannot be read or are for others are ignored', async () => {
  vi.spyOn(console, 'warn').mockReturnValue()
  await start()
  for (const data of ['', 'null', '{"eventName":"onNewRequest"}', '{"eventName":"onUserCancel","body":"{"}'])
    emit('message', { topic: 'users/900/7', data })
  receive('onUserCancel', {}, 'users/900/8')
  expect(post).not.toHaveBeenCalled()
  expect(dispatchLiveEvent).not.toHaveBeenCalled()
})

test('a driver without a job is told of new open orders in his area', async () => {
  await start()
  emit('message', { topic: 'servicearea/900/3', data: '' })
  expect(tell).toHaveBeenCalledExactlyOnceWith({
    topic: 'open',
    job: { type: 7 },
    data: { type: 'delivery_broadcast', area: '3' },
  })
  store.dispatch(setTripField('currentTrip', { id: 5, type: 1, status: 5 }))
  emit('message', { topic: 'servicearea/900/3', data: '' })
  expect(tell).toHaveBeenCalledOnce()
})

test('online hours are counted while the link is up', async () => {
  const earlierStart = NOW.getTime() / 1000 - 60
  hours.getLast.mockResolvedValue(earlierStart)
  await start()
  emit('onStartCommand', {})
  await vi.advanceTimersByTimeAsync(0)
  emit('connect', { reconnect: false })
  await vi.advanceTimersByTimeAsync(0)
  expect(liveState.onlineHoursStamp).toBe(earlierStart)
  hours.open.mockResolvedValue(200)
  emit('connect', { reconnect: true })
  await vi.advanceTimersByTimeAsync(0)
  expect(liveState.onlineHoursStamp).toBe(200)
  expect(hours.close).not.toHaveBeenCalled()
  emit('disconnect', {})
  emit('error', 'Keepalive timeout')
  expect(hours.close).toHaveBeenCalledTimes(2)
  expect(post.mock.calls).toEqual([
    ['MqttConnect', { reconnect: false }],
    ['catch_up', {}],
    ['MqttConnect', { reconnect: true }],
    ['catch_up', {}],
    ['MqttDisconnect', {}],
  ])
})

test('a long loss of the link shows on the screen, or as a notice if the driver is looking at another application', async () => {
  await start()
  emit('disconnectOnDelay', {})
  expect(post).toHaveBeenCalledWith('disconnectOnDelay', {})
  expect(tell).not.toHaveBeenCalled()
  goToBackground(true)
  emit('disconnectOnDelay', {})
  // In a long tunnel, the loss is reported again and again.
  emit('disconnectOnDelay', {})
  expect(tell).toHaveBeenCalledExactlyOnceWith({
    topic: 'link',
    message: expect.stringContaining('internet connectivity is low'),
  })
  emit('connect', { reconnect: true })
  expect(endTopic).toHaveBeenCalledExactlyOnceWith('link')
  emit('disconnectOnDelay', {})
  expect(tell).toHaveBeenCalledTimes(2)
})

test.each([
  { isOnline: true, isHidden: false, gps: false, posted: true, notified: false, cleared: false },
  { isOnline: true, isHidden: true, gps: false, posted: true, notified: true, cleared: false },
  { isOnline: true, isHidden: true, gps: true, posted: true, notified: false, cleared: true },
  { isOnline: false, isHidden: true, gps: false, posted: false, notified: false, cleared: false },
  { isOnline: false, isHidden: true, gps: true, posted: true, notified: false, cleared: false },
])(
  "the phone's position service was switched on or off: %j",
  async ({ isOnline, isHidden, gps, posted, notified, cleared }) => {
    await start()
    setOnline(isOnline)
    goToBackground(isHidden)
    emit('gps_changed', { gps_status: gps })
    expect(post.mock.calls).toEqual(posted ? [['gps_changed', { gps_status: gps }]] : [])
    expect(vi.mocked(tell).mock.lastCall?.[0].topic).toBe(notified ? 'position' : undefined)
    expect(vi.mocked(endTopic).mock.lastCall).toEqual(cleared ? ['position'] : undefined)
  },
)

test('a restart closes the link and opens a new one at once', async () => {
  await start()
  phone.connect.mockClear()
  restartMqttService()
  expect(phone.disconnect).toHaveBeenCalledOnce()
  await vi.advanceTimersByTimeAsync(0)
  expect(phone.connect).toHaveBeenCalledOnce()
})

test('positions are only sent while the link is up', async () => {
  await start()
  publishIfConnected(liveState.locationTopic, { lat: 30 })
  await vi.advanceTimersByTimeAsync(0)
  expect(phone.publish.mock.calls).toEqual([['local_driver_location', '{"lat":30}', 0]])
  phone.isConnected.mockResolvedValue(false)
  publishIfConnected(liveState.locationTopic, { lat: 31 })
  await vi.advanceTimersByTimeAsync(0)
  expect(phone.publish).toHaveBeenCalledOnce()
})

test('subscribing to a topic fails if there is no link', async () => {
  await start()
  await expect(subscribedMQTTTopic('servicearea/900/3', 1)).rejects.toThrow('There is no link')
})
