import { randomUUID } from 'node:crypto'
import type { WebSocket } from 'ws'
import type { DeskAction } from './DeskAction.ts'
import { plain } from './http.ts'
import type { Route } from './Route.ts'
import type { World } from './World.ts'
import { perWorld } from './World.ts'

type PushMessage = { id: string; title: string; body: string; data: Record<string, string> }

const pushesIn = perWorld(() => ({
  count: 0,
  /**
   * The notification that the driver has tapped. At its next start the application learns that this notification has
   * opened it.
   */
  tapped: null as PushMessage | null,
  /** Identifies the driver's phone at the push service. */
  token: randomUUID(),
  topics: new Set<string>(),
  sockets: new Set<WebSocket>(),
}))

/** Sends a phone its token. From then on the phone names the topics to which it subscribes, and gets messages. */
export async function acceptDevice(world: World, connection: WebSocket): Promise<void> {
  const pushes = pushesIn(world)
  pushes.sockets.add(connection)
  connection.on('close', () => pushes.sockets.delete(connection))
  connection.on('message', data => pushes.topics.add(JSON.parse(data.toString()).topic))
  connection.send(JSON.stringify({ token: pushes.token }))
}

/** Sends a message to the phone, which acts on its type. */
export function sendPush(world: World, fields: Record<string, string>) {
  const pushes = pushesIn(world)
  const send_time = String(Math.floor(Date.now() / 1000))
  const message = { id: String(++pushes.count), data: { ...fields, send_time } }
  for (const connection of pushes.sockets) connection.send(JSON.stringify({ message }))
  return message
}

export const pushRoutes: Route[] = [
  {
    method: 'GET',
    for: 'anyone',
    path: 'push/opening',
    answer(world) {
      const pushes = pushesIn(world)
      const message = pushes.tapped
      pushes.tapped = null
      return plain(message)
    },
  },
]

export const pushActions: DeskAction[] = [
  {
    name: 'message',
    label: 'Send a push message',
    fields: () => ({ type: 'admin', title: 'News', message: 'Tap to read', data: '', topic: '' }),
    labels: { data: 'data, as JSON', topic: 'only to followers of' },
    run(world, { topic = '', ...fields }) {
      if (topic && !pushesIn(world).topics.has(topic)) throw new Error(`Nobody follows ${topic}`)
      return sendPush(world, fields)
    },
  },
  {
    name: 'push',
    label: 'Tap a notification that opens the application',
    fields: () => ({ type: 'chat', title: 'News', message: 'Tap to read', tripId: '' }),
    run(world, fields) {
      const pushes = pushesIn(world)
      const data = Object.fromEntries(Object.entries(fields).filter(([, value]) => value))
      const { title = '', message = '' } = data
      pushes.tapped = { id: String(++pushes.count), title, body: message, data }
      return pushes.tapped
    },
  },
]
