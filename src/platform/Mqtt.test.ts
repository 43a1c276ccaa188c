import { connect, type IClientOptions } from 'mqtt'
import { DeviceEventEmitter } from 'react-native'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { LocationFix } from '#/base/geo'
import { startLocationStream } from './locationStream'
import { Mqtt, type MqttConnectOptions, NATIVE_EVENTS } from './Mqtt'

/** A client whose broker answers only when the test says so. */
function fakeClient() {
  const listeners = new Map<string, (...data: unknown[]) => void>()
  return {
    on: (event: string, listener: (...data: unknown[]) => void) => listeners.set(event, listener),
    emit: (event: string, ...data: unknown[]) => listeners.get(event)?.(...data),
    subscribe: vi.fn<(topic: string, options: object, done: (error?: Error) => void) => void>(),
    end: vi.fn(),
  }
}

const clients: ReturnType<typeof fakeClient>[] = []

vi.mock('mqtt', () => ({
  connect: vi.fn(() => {
    const client = fakeClient()
    clients.push(client)
    return client
  }),
}))

const endLocationStream = vi.fn()
vi.mock('./locationStream', () => ({
  startLocationStream: vi.fn(() => endLocationStream),
  setHigherFrequency: vi.fn(),
  repeatPosition: vi.fn(),
}))

const options: MqttConnectOptions = {
  uri: 'ssl://broker.example:8883',
  autoReconnect: false,
  client_id: '7_900_1800000000',
  username: 'sampletax',
  password: '123',
  willtopic: 'disconnect',
  willMsg: '{"user_id":7}',
  willQos: 1,
  keepAlive: 30,
  user_id: 7,
  company_id: '900',
  auth: false,
  connectionTimeout: 30,
  service_type: '1',
  user_type: 2,
  trip_id: '-1',
  is_live: true,
}

let events: [event: string, data: unknown][] = []
const takeEvents = () => events.splice(0)

/** Asks for a connection, and waits for the client that it makes. */
async function ask(change: Partial<MqttConnectOptions> = {}) {
  Mqtt.connect(JSON.stringify({ ...options, ...change }))
  await vi.dynamicImportSettled()
  return clients.at(-1) ?? fakeClient()
}

async function open(change: Partial<MqttConnectOptions> = {}) {
  const client = await ask(change)
  client.emit('connect')
  client.subscribe.mock.lastCall?.[2]()
  return client
}

beforeEach(() => {
  vi.useFakeTimers()
  vi.clearAllMocks()
  DeviceEventEmitter.addListener(NATIVE_EVENTS, ({ event, data }) => events.push([event, data]))
})
afterEach(() => {
  Mqtt.disconnect()
  DeviceEventEmitter.removeAllListeners(NATIVE_EVENTS)
  events = []
  vi.useRealTimers()
})

test('a link is up once the broker has taken the driver and his inbox', async () => {
  const client = await ask()
  expect(vi.mocked(connect).mock.lastCall).toEqual([
    expect.stringMatching(/^ws:.*\/mqtt$/),
    {
      clientId: '7_900_1800000000',
      username: 'sampletax',
      password: '123',
      keepalive: 30,
      connectTimeout: 30_000,
      reconnectPeriod: 0,
      will: { topic: 'disconnect', payload: '{"user_id":7}', qos: 1, retain: false },
    } satisfies IClientOptions,
  ])
  client.emit('connect')
  expect(takeEvents()).toEqual([['onStartCommand', {}]])
  expect(await Mqtt.isConnected()).toBe(false)
  expect(client.subscribe).toHaveBeenCalledExactlyOnceWith('users/900/7', { qos: 1 }, expect.any(Function))
  client.subscribe.mock.lastCall?.[2]()
  expect(takeEvents()).toEqual([['connect', { reconnect: false }]])
  expect(await Mqtt.isConnected()).toBe(true)

  client.emit('message', 'users/900/7', 'héllo')
  expect(takeEvents()).toEqual([['message', { topic: 'users/900/7', data: 'héllo' }]])
  await vi.advanceTimersByTimeAsync(60_000)
  expect(takeEvents()).toEqual([])
})

test('screens that ask again keep the link; another driver gets his own', async () => {
  const first = await open()
  await ask({ client_id: '7_900_1800000099', trip_id: 5 })
  expect(connect).toHaveBeenCalledOnce()
  expect(takeEvents().map(([event]) => event)).toEqual(['onStartCommand', 'connect', 'onStartCommand'])
  await open({ user_id: 8 })
  expect(first.end).toHaveBeenCalled()
  expect(startLocationStream).toHaveBeenCalledOnce()
})

test('a link that breaks stays down, tells so after a while, and its successor is a reconnection', async () => {
  const client = await open()
  takeEvents()
  client.emit('close')
  expect(takeEvents()).toEqual([['disconnect', {}]])
  await vi.advanceTimersByTimeAsync(4999)
  expect(takeEvents()).toEqual([])
  await vi.advanceTimersByTimeAsync(60_000)
  expect(takeEvents()).toEqual([['disconnectOnDelay', {}]])
  expect(connect).toHaveBeenCalledOnce()
  await expect(Mqtt.publish('driver_location', '{}')).rejects.toThrow()

  const [reportFix] = vi.mocked(startLocationStream).mock.lastCall ?? []
  const fix: LocationFix = { latitude: 30, longitude: -40 }
  reportFix?.(fix)
  expect(takeEvents()).toEqual([['onLocationChanged', fix]])
  await open()
  expect(takeEvents()).toEqual([
    ['onStartCommand', {}],
    ['connect', { reconnect: true }],
  ])
})

test('a disconnect on request ends link and positions, and nothing comes after it', async () => {
  const client = await open()
  takeEvents()
  Mqtt.disconnect()
  Mqtt.disconnect()
  client.emit('close')
  client.emit('message', 'users/900/7', '{}')
  await vi.advanceTimersByTimeAsync(60_000)
  expect(takeEvents()).toEqual([['disconnect', {}]])
  expect(client.end).toHaveBeenCalledOnce()
  expect(endLocationStream).toHaveBeenCalledOnce()
  await open()
  expect(takeEvents().at(-1)).toEqual(['connect', { reconnect: false }])
})

test('a disconnect while the link is on its way leaves none', async () => {
  Mqtt.connect(JSON.stringify(options))
  Mqtt.disconnect()
  await vi.dynamicImportSettled()
  expect(connect).not.toHaveBeenCalled()
})

test.each([
  [
    'refuses the driver',
    (client: ReturnType<typeof fakeClient>) => client.emit('error', new Error('Not authorized')),
    'Not authorized',
  ],
  ['is not there', () => {}, 'The broker does not answer'],
  [
    'refuses his inbox',
    (client: ReturnType<typeof fakeClient>) => {
      client.emit('connect')
      client.subscribe.mock.lastCall?.[2](new Error('Subscribe error'))
      expect(client.end).toHaveBeenCalledWith(true)
    },
    'Subscribe error',
  ],
])('tells that the broker %s', async (_, fail, fault) => {
  const client = await ask()
  takeEvents()
  fail(client)
  client.emit('close')
  expect(takeEvents()).toEqual([['error', fault]])
  expect(await Mqtt.isConnected()).toBe(false)
  await vi.advanceTimersByTimeAsync(5000)
  expect(takeEvents()).toEqual([['disconnectOnDelay', {}]])
})

type Client = ReturnType<typeof fakeClient>

const tell = (event: 'freeze' | 'resume') => document.dispatchEvent(new Event(event))
const skipTime = () => vi.setSystemTime(Date.now() + 60_000)

test.each<[string, (client: Client) => unknown]>([
  ['as the page froze', client => [tell('freeze'), client.emit('close'), tell('resume')]],
  ['as it thawed', client => [tell('freeze'), tell('resume'), client.emit('close')]],
  ['while the phone slept', client => [skipTime(), client.emit('close')]],
  ['without a word', skipTime],
])('a link that died %s is mended, under its old name', async (_, sleep) => {
  const client = await open()
  takeEvents()
  sleep(client)
  await vi.advanceTimersByTimeAsync(2500)
  await vi.dynamicImportSettled()
  expect(connect).toHaveBeenCalledTimes(2)
  expect(vi.mocked(connect).mock.lastCall?.[1]).toMatchObject({ clientId: options.client_id })
  clients.at(-1)?.emit('connect')
  clients.at(-1)?.subscribe.mock.lastCall?.[2]()
  await vi.advanceTimersByTimeAsync(60_000)
  expect(takeEvents()).toEqual([
    ['disconnect', {}],
    ['connect', { reconnect: true }],
  ])
})

test.each<[string, (client: Client) => unknown]>([
  ['broke before it', client => [client.emit('close'), tell('freeze'), tell('resume')]],
  [
    'outlived it and broke later',
    client => {
      tell('resume')
      client.subscribe.mock.lastCall?.[2]()
      vi.advanceTimersByTime(4000)
      expect(client.end).not.toHaveBeenCalled()
      client.emit('close')
    },
  ],
  ['the driver ended', client => [tell('freeze'), client.emit('close'), Mqtt.disconnect(), tell('resume')]],
])('a sleep does not bring back a link that %s', async (_, act) => {
  act(await open())
  await vi.advanceTimersByTimeAsync(60_000)
  await vi.dynamicImportSettled()
  expect(connect).toHaveBeenCalledOnce()
})

test('a mend that fails behind another application is tried once more when the driver is back', async () => {
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true)
  const failAndReturn = async () => {
    await vi.dynamicImportSettled()
    clients.at(-1)?.emit('close')
    hidden.mockReturnValue(false)
    document.dispatchEvent(new Event('visibilitychange'))
    await vi.dynamicImportSettled()
  }
  const client = await open()
  tell('resume')
  client.emit('close')
  await failAndReturn()
  expect(connect).toHaveBeenCalledTimes(3)
  await failAndReturn()
  expect(connect).toHaveBeenCalledTimes(3)
  hidden.mockRestore()
})
