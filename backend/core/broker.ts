import type { IncomingMessage } from 'node:http'
import type { Duplex } from 'node:stream'
import { Aedes, type Client, type ConnectPacket } from 'aedes'
import { createWebSocketStream, type WebSocket } from 'ws'
import { companyIn } from './company.ts'
import type { DeskAction } from './DeskAction.ts'
import { inManner } from './manner.ts'
import type { World } from './World.ts'
import { perWorld } from './World.ts'

/** The position of a driver, as his application reports it. */
export type PositionReport = {
  user_id: number | string
  lat: number
  long: number
  speed: number
  time: number
  trip_id: number | string
  is_free?: 1
}

/** The live link of a driver. It exists as long as his application keeps it open. */
type Link = { driver: string; topics: Set<string> }

export const liveIn = perWorld(() => ({
  broker: undefined as Promise<Aedes> | undefined,
  sockets: new Set<WebSocket>(),
  isAnswering: true,
  /** The seconds that a link takes to open. */
  openingTime: 0,
  /** In milliseconds since 1970. Until then the broker accepts no links, as if it were restarting. */
  awayUntil: 0,
  /**
   * The open links, by client and not by name: a link that comes back has the same name as the one that it replaces.
   */
  links: new Map<Client, Link>(),
  /** The last report of each driver, by the driver's id. */
  positions: new Map<string, PositionReport>(),
}))

const REFUSED: number = 128

/** The driver's id. It is the first part of the name that the application gives its link. */
const driverOf = ({ id }: Client) => id.split('_')[0] ?? ''

/** The topics to which each driver with a link listens. */
export function listenersIn(world: World): Map<string, string[]> {
  const links = [...liveIn(world).links.values()].filter(({ topics }) => topics.size > 0)
  return new Map(links.map(({ driver, topics }) => [driver, [...topics]]))
}

const readJson = (payload: Buffer | string): unknown => {
  const text = payload.toString()
  try {
    return JSON.parse(text)
  } catch {
    return text
  }
}

function noteConnect(
  world: World,
  client: Client,
  { clean, keepalive, will, username }: ConnectPacket,
): void {
  const { log } = world
  const live = liveIn(world)
  live.links.set(client, { driver: driverOf(client), topics: new Set() })
  log.add('link', `${client.id} connects`, {
    client_id: client.id,
    clean,
    keepalive,
    username,
    will: will && { topic: will.topic, payload: readJson(will.payload), qos: will.qos },
  })
}

type PeerMessage = { to_id: number | string; eventName: string; body: string }

/** Describes for the desk what a rider gets from the driver's phone. */
function describe({ to_id, eventName, body }: PeerMessage): string {
  const { message } = Object(readJson(body))
  return eventName === 'ReceiveMessage' ? `${to_id} reads "${message}"` : `${to_id} gets ${eventName}`
}

function noteMessage(world: World, topic: string, payload: Buffer | string): void {
  const { log } = world
  const live = liveIn(world)
  const message = readJson(payload)
  if (topic.endsWith('driver_location')) {
    const report = message as PositionReport
    live.positions.set(String(report.user_id), report)
    log.add('link', `${report.user_id} is at ${report.lat}, ${report.long}`, { topic, ...report })
  } else if (topic.startsWith('users/')) log.add('message', describe(message as PeerMessage), message)
  else log.add('link', topic, message, topic.endsWith('disconnect'))
}

/**
 * The broker for the applications of one company. Each application listens to its own inbox and to areas, and writes to
 * the inboxes of others.
 */
async function createBroker(world: World): Promise<Aedes> {
  const {
    log,
    build: { settings },
  } = world
  const live = liveIn(world)
  const company = companyIn(world)
  const packets = new WeakMap<Client, ConnectPacket>()
  const inboxOf = (client: Client) => `users/${company.id}/${driverOf(client)}`
  const refuse = (client: Client, what: string) => {
    log.add('link', `${client.id} ${what}`, {}, true)
    return new Error(what)
  }

  const broker = await Aedes.createBroker({
    preConnect(client, packet, done) {
      packets.set(client, packet)
      done(null, true)
    },
    authenticate(client, username, password, done) {
      const isRight =
        (username ?? '') === settings.MQTT_USERNAME && `${password ?? ''}` === settings.MQTT_PASSWORD
      if (!isRight) refuse(client, 'has a wrong name or password')
      done(null, isRight)
    },
    authorizeSubscribe(client, subscription, done) {
      const { topic } = subscription
      const isOpen = topic === inboxOf(client) || topic.startsWith(`servicearea/${company.id}/`)
      if (!isOpen) refuse(client, `may not listen to ${topic}`)
      done(null, isOpen ? subscription : null)
    },
    authorizePublish(client, { topic }, done) {
      const isOpen = /^(local_)?(driver_location|disconnect)$|^users\//.test(topic)
      done(isOpen || !client ? null : refuse(client, `may not write to ${topic}`))
    },
    authorizeForward: (_, packet) => (live.isAnswering ? packet : null),
  })

  broker.on('client', client => {
    const packet = packets.get(client)
    if (packet) noteConnect(world, client, packet)
  })
  broker.on('subscribe', (subscriptions, client) => {
    const topics = subscriptions.filter(({ qos }) => qos !== REFUSED).map(({ topic }) => topic)
    if (topics.length === 0) return
    for (const topic of topics) live.links.get(client)?.topics.add(topic)
    log.add('link', `${client.id} listens to ${topics.join(', ')}`, subscriptions)
  })
  broker.on('clientDisconnect', client => {
    live.links.delete(client)
    log.add('link', `${client.id} is gone`, {})
  })
  broker.on('publish', ({ topic, payload }, client) => {
    if (client) noteMessage(world, topic, payload)
  })
  return broker
}

/**
 * Since Node 26 a stream hands out what has come piece by piece. The broker asks for the next piece while it still reads a
 * packet of the last one, and then loses its place. So it gets all that has come at once.
 */
export function atOnce(stream: Duplex): Duplex {
  const read = stream.read.bind(stream)
  stream.read = size => read(size ?? (stream.readableLength || undefined))
  return stream
}

/** Passes a browser's link on to the broker. */
export async function acceptLink(
  world: World,
  connection: WebSocket,
  request: IncomingMessage,
): Promise<void> {
  const live = liveIn(world)
  if (Date.now() < live.awayUntil) return connection.terminate()
  live.sockets.add(connection)
  connection.on('close', () => live.sockets.delete(connection))
  const stream = createWebSocketStream(connection)
  // The broker itself notices that the link has ended.
  stream.on('error', () => {})
  live.broker ??= createBroker(world)
  const broker = await live.broker
  broker.handle(atOnce(stream), request)
}

/** Writes to all who listen to a topic. */
export async function publish(world: World, topic: string, message: object): Promise<void> {
  const broker = await liveIn(world).broker
  if (!broker) throw new Error('Nobody is connected')
  const payload = JSON.stringify(message)
  const packet = { cmd: 'publish', topic, payload, qos: 1, retain: false, dup: false } as const
  await new Promise<void>((resolve, reject) =>
    broker.publish(packet, error => (error ? reject(error) : resolve())),
  )
}

/** Writes to the driver's inbox, as the platform and the riders do. */
export async function sendToInbox(
  world: World,
  driverId: string,
  eventName: string,
  body: object,
  tripId = '',
) {
  const company = companyIn(world)
  const topic = `users/${company.id}/${driverId}`
  const message = {
    to_id: driverId,
    trip_id: tripId,
    body: JSON.stringify(inManner(world, body)),
    company_id: company.id,
    eventName,
  }
  await publish(world, topic, message)
  return message
}

export const brokerActions: DeskAction[] = [
  {
    name: 'inbox',
    label: "Write to a driver's inbox",
    fields: () => ({ driver: '1', event: 'onBroadcastRequest', body: '{}', trip: '' }),
    run: (world, { driver = '', event = '', body = '', trip }) =>
      sendToInbox(world, driver, event, JSON.parse(body), trip),
  },
  {
    name: 'cut',
    label: 'Cut the live links',
    fields: () => ({ seconds: '0' }),
    run(world, { seconds = 0 }) {
      const live = liveIn(world)
      live.awayUntil = Date.now() + Number(seconds) * 1000
      for (const socket of live.sockets) socket.terminate()
    },
  },
  {
    name: 'hush',
    label: 'Leave the live links unanswered, or open them late',
    fields(world) {
      const { isAnswering, openingTime } = liveIn(world)
      return { answers: isAnswering ? 'Y' : 'N', seconds: String(openingTime) }
    },
    labels: { seconds: 'a new link opens after seconds' },
    run(world, { answers, seconds }) {
      const live = liveIn(world)
      live.openingTime = Number(seconds)
      live.isAnswering = answers === 'Y'
      for (const socket of live.sockets) live.isAnswering ? socket.resume() : socket.pause()
    },
  },
]
