import { connect, type IClientOptions } from 'mqtt'
import { DeviceEventEmitter } from 'react-native'
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import type { LocationFix } from '#/base/geo'
import { endBrokerSession, sessionName } from './brokerSession'
import { startLocationStream } from './locationStream'
import { Mqtt, type MqttConnectOptions, NATIVE_EVENTS } from './Mqtt'
import { phoneSwitches } from './phoneSwitches'
import type { Reachability } from './reachability'

/** A client whose broker answers only when the test says so. */
function fakeClient() {
  const listeners = new Map<string, (...data: unknown[]) => void>()
  return {
    on: (event: string, listener: (...data: unknown[]) => void) => listeners.set(event, listener),
    emit: (event: string, ...data: unknown[]) => listeners.get(event)?.(...data),
    subscribe: vi.fn<(topic: string, options: object, done: (error?: Error) => void) => void>(),
    end: vi.fn(),
    outgoing: {},
    publishAsync: vi.fn(),
  }
}

type Client = ReturnType<typeof fakeClient>

/** The clients for the driver's live link. */
const clients: Client[] = []
/** The clients that only tell the broker to forget a client name. */
const farewells = new Map<string | undefined, Client>()

vi.mock('mqtt', () => ({
  connect: vi.fn((_address: string, { clean, clientId }: IClientOptions) => {
    const client = fakeClient()
    if (clean) farewells.set(clientId, client)
    else clients.push(client)
    return client
  }),
}))

const endLocationStream = vi.fn()
vi.mock('./locationStream', () => ({
  startLocationStream: vi.fn(() => endLocationStream),
  setHigherFrequency: vi.fn(),
  repeatPosition: vi.fn(),
}))

const lookouts = vi.hoisted(() => new Set<(way: Reachability) => void>())
vi.mock('./reachability', async original => ({
  ...(await original<typeof import('./reachability')>()),
  followReachability(listener: (way: Reachability) => void) {
    lookouts.add(listener)
    return () => lookouts.delete(listener)
  },
}))

/** Tells the module whether the server can be reached. */
function findWay(isThere: boolean | null): void {
  for (const look of [...lookouts]) look({ isConnected: true, isInternetReachable: isThere, type: 'unknown' })
}

const options: MqttConnectOptions = {
  uri: 'ssl://broker.example:8883',
  autoReconnect: true,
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

/** Calls `connect`, and returns the client that is created. */
async function ask(change: Partial<MqttConnectOptions> = {}) {
  Mqtt.connect(JSON.stringify({ ...options, ...change }))
  await vi.dynamicImportSettled()
  return clients.at(-1) ?? fakeClient()
}

async function open(change: Partial<MqttConnectOptions> = {}) {
  const client = await ask(change)
  client.emit('connect')
  answer(client)
  // Wait for the connections that only have the broker forget old client names.
  await vi.dynamicImportSettled()
  return client
}

/** The broker confirms the subscription to the inbox. */
const answer = (client: Client | undefined) => client?.subscribe.mock.lastCall?.[2]()

const send = (
  client: Client | undefined,
  payload: string,
  { dup = false, retain = false, topic = 'users/900/7' } = {},
) => {
  client?.emit('packetreceive')
  client?.emit('message', topic, payload, { payload, dup, retain })
}

beforeEach(() => {
  vi.useFakeTimers()
  vi.clearAllMocks()
  farewells.clear()
  localStorage.clear()
  DeviceEventEmitter.addListener(NATIVE_EVENTS, ({ event, data }) => events.push([event, data]))
})
afterEach(() => {
  Mqtt.disconnect()
  DeviceEventEmitter.removeAllListeners(NATIVE_EVENTS)
  events = []
  vi.useRealTimers()
})

test('a link is up once the broker has accepted the driver and subscribed his inbox', async () => {
  const client = await ask()
  expect(vi.mocked(connect).mock.lastCall).toEqual([
    expect.stringMatching(/^ws:.*\/mqtt$/),
    {
      clientId: '7_900_1800000000',
      clean: false,
      username: 'sampletax',
      password: '123',
      keepalive: 30,
      connectTimeout: 30_000,
      reconnectPeriod: 0,
      createWebsocket: expect.any(Function),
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

  send(client, 'héllo')
  expect(takeEvents()).toEqual([['message', { topic: 'users/900/7', data: 'héllo' }]])
  await vi.advanceTimersByTimeAsync(60_000)
  expect(takeEvents()).toEqual([])
})

test('nothing is sent on a closed socket', async () => {
  await ask()
  const [address, options] = vi.mocked(connect).mock.lastCall ?? []
  const socket: WebSocket = options?.createWebsocket?.(String(address), ['mqtt'], options)
  const send = vi.spyOn(WebSocket.prototype, 'send')
  socket.close()
  socket.send('Are you there?')
  expect(send).not.toHaveBeenCalled()
})

test('a second `connect` keeps the link, unless it is for another driver', async () => {
  const first = await open()
  await ask({ client_id: '7_900_1800000099', trip_id: 5 })
  expect(connect).toHaveBeenCalledOnce()
  expect(takeEvents().map(([event]) => event)).toEqual(['onStartCommand', 'connect', 'onStartCommand'])
  await open({ user_id: 8 })
  expect(first.end).toHaveBeenCalled()
  expect(startLocationStream).toHaveBeenCalledOnce()
})

test('a broken link is opened again and again, the driver is told after a while, and then it is a reconnection', async () => {
  const client = await open()
  takeEvents()
  client.emit('close')
  expect(takeEvents()).toEqual([['disconnect', {}]])
  await expect(Mqtt.publish('driver_location', '{}', 0)).rejects.toThrow()
  await vi.advanceTimersByTimeAsync(4500)
  await vi.dynamicImportSettled()
  expect(connect).toHaveBeenCalledTimes(2)
  expect(takeEvents()).toEqual([])
  await vi.advanceTimersByTimeAsync(10_500)
  expect(takeEvents()).toEqual([['disconnectOnDelay', {}]])

  const [reportFix] = vi.mocked(startLocationStream).mock.lastCall ?? []
  const fix: LocationFix = { latitude: 30, longitude: -40 }
  reportFix?.(fix)
  expect(takeEvents()).toEqual([['onLocationChanged', fix]])
  clients.at(-1)?.emit('connect')
  answer(clients.at(-1))
  expect(takeEvents()).toEqual([['connect', { reconnect: true }]])
})

/** Lets each new link fail for this many seconds. Returns the seconds at which one was opened. */
async function failFor(seconds: number) {
  const opened: number[] = []
  for (let second = 1; second <= seconds; second++) {
    const before = clients.length
    await vi.advanceTimersByTimeAsync(1000)
    await vi.dynamicImportSettled()
    if (clients.length === before) continue
    opened.push(second)
    clients.at(-1)?.emit('close')
  }
  return opened
}

test('without a broker, the random pauses between tries grow, but are short after a dead spot or a new start', async () => {
  const random = vi.spyOn(Math, 'random').mockReturnValue(0)
  const client = await open()
  client.emit('close')
  expect(await failFor(40)).toEqual([2, 5, 11, 23, 38])
  findWay(false)
  findWay(true)
  expect(await failFor(5)).toEqual([2, 5])
  Mqtt.disconnect()
  const next = await ask()
  next.emit('close')
  expect(await failFor(5)).toEqual([2, 5])

  random.mockReturnValue(1)
  Mqtt.disconnect()
  await open()
  clients.at(-1)?.emit('close')
  expect(await failFor(40)).toEqual([5, 14, 32])
  random.mockRestore()
})

test('if links break again right after opening, the pauses grow until one link has lasted', async () => {
  const random = vi.spyOn(Math, 'random').mockReturnValue(0)
  const intervals: number[] = []
  await open()
  for (const seconds of [1, 1, 1, 31, 1]) {
    await vi.advanceTimersByTimeAsync(seconds * 1000)
    const broken = clients.length
    clients.at(-1)?.emit('close')
    const brokeAt = Date.now()
    while (clients.length === broken) {
      await vi.advanceTimersByTimeAsync(500)
      await vi.dynamicImportSettled()
    }
    intervals.push((Date.now() - brokeAt) / 1000)
    clients.at(-1)?.emit('connect')
    answer(clients.at(-1))
  }
  expect(intervals).toEqual([1.5, 3, 6, 1.5, 3])
  random.mockRestore()
})

test.each([
  ['was begun in a dead spot is replaced soon after that', false, false, [1]],
  ['was begun in a dead spot stays if it opens at the end of that', false, true, []],
  ['only takes long to open over a slow connection stays', null, false, []],
])('a link that %s', async (_, way, opens, opened) => {
  const random = vi.spyOn(Math, 'random').mockReturnValue(0)
  const client = await ask()
  findWay(way)
  await vi.advanceTimersByTimeAsync(5000)
  findWay(true)
  await vi.advanceTimersByTimeAsync(500)
  if (opens) {
    client.emit('connect')
    answer(client)
  }
  expect(client.end).not.toHaveBeenCalled()
  expect(await failFor(2)).toEqual(opened)
  expect(client.end.mock.calls).toEqual(opened.map(() => [true]))
  random.mockRestore()
  await open()
  expect(lookouts.size).toBe(0)
})

test('`disconnect` also closes a socket that is still opening, because the next link would have to wait for it', async () => {
  const client = await ask()
  Mqtt.disconnect()
  expect(client.end).toHaveBeenCalledExactlyOnceWith(true)
})

test.each([
  ['is replaced at once if the broker does not answer', false, 2],
  ['stays if the broker answers', true, 1],
])('when the network is back, a link %s', async (_, answers, links) => {
  const client = await open()
  window.dispatchEvent(new Event('online'))
  expect(client.subscribe).toHaveBeenCalledTimes(2)
  if (answers) answer(client)
  await vi.advanceTimersByTimeAsync(5000)
  await vi.dynamicImportSettled()
  expect(connect).toHaveBeenCalledTimes(links)
})

test('a link that takes long to open over a slow connection does not count as lost', async () => {
  const client = await ask()
  await vi.advanceTimersByTimeAsync(14_000)
  client.emit('connect')
  answer(client)
  expect(takeEvents().map(([event]) => event)).toEqual(['onStartCommand', 'connect'])
})

test('`disconnect` ends the link and the positions, and no events follow', async () => {
  const client = await open()
  takeEvents()
  Mqtt.disconnect()
  Mqtt.disconnect()
  client.emit('close')
  send(client, '{}')
  await vi.advanceTimersByTimeAsync(60_000)
  expect(takeEvents()).toEqual([['disconnect', {}]])
  expect(client.end).toHaveBeenCalledOnce()
  expect(endLocationStream).toHaveBeenCalledOnce()
  await open()
  expect(takeEvents().at(-1)).toEqual(['connect', { reconnect: false }])
})

test('after a `disconnect` while the link is being opened there is no link', async () => {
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
])('reports an error if the broker %s', async (_, fail, fault) => {
  const client = await ask()
  takeEvents()
  fail(client)
  client.emit('close')
  expect(takeEvents()).toEqual([['error', fault]])
  expect(await Mqtt.isConnected()).toBe(false)
  await vi.advanceTimersByTimeAsync(15_000)
  expect(takeEvents()).toEqual([['disconnectOnDelay', {}]])
})

const tell = (event: 'freeze' | 'resume') => document.dispatchEvent(new Event(event))
const skipTime = () => vi.setSystemTime(Date.now() + 60_000)

const comeBack = () => document.dispatchEvent(new Event('visibilitychange'))

test.each<[string, (client: Client) => unknown]>([
  ['as the page froze', client => [client.emit('close'), tell('resume')]],
  ['as it thawed', client => [tell('resume'), client.emit('close')]],
  ['while the phone slept', client => [skipTime(), client.emit('close')]],
  ['in a sleep without a word', skipTime],
  ['behind another application', client => [client.emit('close'), comeBack()]],
])('a link that died %s is opened again at once, under the same client name', async (_, sleep) => {
  const client = await open()
  takeEvents()
  sleep(client)
  await vi.advanceTimersByTimeAsync(2500)
  await vi.dynamicImportSettled()
  expect(connect).toHaveBeenCalledTimes(2)
  expect(vi.mocked(connect).mock.lastCall?.[1]).toMatchObject({ clientId: options.client_id })
  clients.at(-1)?.emit('connect')
  answer(clients.at(-1))
  await vi.advanceTimersByTimeAsync(60_000)
  expect(takeEvents()).toEqual([
    ['disconnect', {}],
    ['connect', { reconnect: true }],
  ])
})

test('a link that still works after a sleep stays', async () => {
  const client = await open()
  tell('resume')
  // The phone then asks for the other messages that have waited. That may take longer than the first answer.
  send(client, 'sent in the sleep')
  answer(client)
  await vi.advanceTimersByTimeAsync(4000)
  expect(client.end).not.toHaveBeenCalled()
})

test('a glance at another application does not cut a slow link', async () => {
  const client = await open()
  comeBack()
  await vi.advanceTimersByTimeAsync(4000)
  answer(client)
  await vi.advanceTimersByTimeAsync(4000)
  expect(client.end).not.toHaveBeenCalled()
  comeBack()
  await vi.advanceTimersByTimeAsync(6000)
  expect(client.end).toHaveBeenCalledExactlyOnceWith(true)
})

test('two glances, one soon after the other, do not cut a living link either', async () => {
  const client = await open()
  comeBack()
  await vi.advanceTimersByTimeAsync(100)
  answer(client)
  await vi.advanceTimersByTimeAsync(4800)
  comeBack()
  await vi.advanceTimersByTimeAsync(300)
  answer(client)
  await vi.advanceTimersByTimeAsync(6000)
  expect(client.end).not.toHaveBeenCalled()
})

test('what comes just after a glance has not waited for the phone', async () => {
  const client = await open()
  takeEvents()
  await vi.advanceTimersByTimeAsync(20_000)
  comeBack()
  await vi.advanceTimersByTimeAsync(10)
  send(client, 'request')
  expect(takeEvents()).toEqual([['message', { topic: 'users/900/7', data: 'request' }]])
})

test.each([
  ['ios', 6000],
  ['android', 12_000],
] as const)(
  'on %s a first link after a sleep has %d ms to open. If it has not, the next ones have their full time until one opens',
  async (system, short) => {
    phoneSwitches.system = system
    onTestFinished(() => {
      phoneSwitches.system = undefined
    })
    const limits = () => vi.mocked(connect).mock.calls.map(([, given]) => given?.connectTimeout)
    async function wakeWithoutLink() {
      clients.at(-1)?.emit('close')
      tell('resume')
      await vi.dynamicImportSettled()
    }
    await open()
    await wakeWithoutLink()
    await vi.advanceTimersByTimeAsync(short)
    clients.at(-1)?.emit('close')
    await vi.advanceTimersByTimeAsync(9000)
    await vi.dynamicImportSettled()
    await wakeWithoutLink()
    expect(limits()).toEqual([30_000, short, 30_000, 30_000])
    clients.at(-1)?.emit('connect')
    answer(clients.at(-1))
    await wakeWithoutLink()
    expect(limits().at(-1)).toBe(short)
  },
)

test.each([
  ['ios', 0, true],
  ['android', 29_000, false],
  ['android', 30_000, true],
] as const)('on %s a link that was begun %d ms before the end of a sleep is replaced: %s', async (...row) => {
  const [system, age, isReplaced] = row
  phoneSwitches.system = system
  onTestFinished(() => {
    phoneSwitches.system = undefined
  })
  const opening = await ask()
  await vi.advanceTimersByTimeAsync(age)
  tell('resume')
  await vi.dynamicImportSettled()
  expect(opening.end.mock.calls).toEqual(isReplaced ? [[true]] : [])
  expect(connect).toHaveBeenCalledTimes(isReplaced ? 2 : 1)
})

test('a link that was ended on purpose is never opened again by itself', async () => {
  const client = await open()
  client.emit('close')
  Mqtt.disconnect()
  tell('resume')
  comeBack()
  window.dispatchEvent(new Event('online'))
  await vi.advanceTimersByTimeAsync(60_000)
  await vi.dynamicImportSettled()
  expect(connect).toHaveBeenCalledOnce()
})

const messages = () => takeEvents().flatMap(([event, data]) => (event === 'message' ? [data] : []))
const topic = 'users/900/7'

test('messages that have waited for the phone come before the link is up, with their greatest possible age', async () => {
  // The broker has kept messages under this name.
  sessionName(topic, options.client_id)
  const client = await ask()
  client.emit('connect')
  send(client, 'from before a restart')
  answer(client)
  // The broker sends no more until the phone has confirmed some of it.
  send(client, 'of the second portion')
  answer(client)
  expect(await Mqtt.isConnected()).toBe(false)
  answer(client)
  expect(await Mqtt.isConnected()).toBe(true)
  // The broker may also have answered before it sent what waited. Only two answers without a message between them end that.
  send(client, 'of the last portion')
  for (let answers = 0; answers < 3; answers++) answer(client)
  send(client, 'as it is sent')
  send(client, 'given to each new link', { retain: true })
  const age = expect.any(Number)
  expect(messages()).toEqual([
    { topic, data: 'from before a restart', age },
    { topic, data: 'of the second portion', age },
    { topic, data: 'of the last portion', age },
    { topic, data: 'as it is sent' },
    { topic, data: 'given to each new link', age: Number.POSITIVE_INFINITY },
  ])

  vi.advanceTimersByTime(20_000)
  client.emit('close')
  const next = await ask()
  vi.advanceTimersByTime(10_000)
  next.emit('connect')
  send(next, 'as it is sent', { dup: true })
  send(next, 'of an area that only the last link followed', { topic: 'servicearea/900/3' })
  send(next, 'meanwhile')
  expect(messages()).toEqual([{ topic, data: 'meanwhile', age: 30_000 }])
})

test('messages after a long silence also come with an age', async () => {
  const client = await open()
  takeEvents()
  vi.advanceTimersByTime(100_000)
  send(client, 'sent in the silence')
  send(client, 'and another')
  answer(client)
  answer(client)
  send(client, 'as it is sent')
  expect(messages()).toEqual([
    { topic, data: 'sent in the silence', age: 100_000 },
    { topic, data: 'and another', age: 100_000 },
    { topic, data: 'as it is sent' },
  ])
})

const nameOf = () => vi.mocked(connect).mock.calls.findLast(([, given]) => !given?.clean)?.[1]?.clientId

test('all links use the same client name until the driver stops working or another driver signs in', async () => {
  await open({ client_id: 'first' })
  Mqtt.disconnect()
  await open({ client_id: 'after a restart' })
  expect(nameOf()).toBe('first')
  expect(farewells.size).toBe(0)

  Mqtt.disconnect()
  endBrokerSession()
  await vi.dynamicImportSettled()
  expect([...farewells.keys()]).toEqual(['first'])
  // There is no network. The driver's next link does not wait for this connection, which is made again later.
  const hanging = farewells.get('first')
  farewells.clear()
  await ask({ client_id: 'second' })
  expect(hanging?.end).toHaveBeenCalledExactlyOnceWith(true)
  expect(farewells.size).toBe(0)
  clients.at(-1)?.emit('connect')
  answer(clients.at(-1))
  await vi.dynamicImportSettled()
  expect(nameOf()).toBe('second')
  farewells.get('first')?.emit('connect')
  expect(farewells.get('first')?.end).toHaveBeenCalled()

  farewells.clear()
  await open({ client_id: 'of another driver', user_id: 8 })
  expect(nameOf()).toBe('of another driver')
  expect([...farewells.keys()]).toEqual(['second'])
})

test('code that waits until a message has arrived is told when the link breaks', async () => {
  const client = await open()
  client.publishAsync.mockReturnValue(new Promise(() => {}))
  const remove = vi.fn()
  Object.assign(client, { outgoing: { 4: {} }, removeOutgoingMessage: remove })
  Mqtt.publish('users/900/31', 'Hi', 1)
  expect(client.publishAsync).toHaveBeenCalledExactlyOnceWith('users/900/31', 'Hi', { qos: 1 })
  client.emit('close')
  expect(remove).toHaveBeenCalledExactlyOnceWith(4)
})
