/*
 * Plays the push service for browsers, with a map in the world from each token to a device.
 * Opening the stream creates or finds the device and sets the cookie by which later requests are
 * matched to it. The desk's action writes straight into the open streams and keeps nothing, so a
 * phone without a stream misses the message.
 */
import { randomUUID } from 'node:crypto'
import type { IncomingMessage, ServerResponse } from 'node:http'
import type { DeskAction } from './desk/DeskAction.ts'
import { plain, problem, readBody, send } from './http.ts'
import type { World } from './World.ts'

/**
 * One device can have several streams, for instance two tabs that share the cookie, and each of
 * them gets the message.
 */
type Device = { topics: Set<string>; streams: Set<ServerResponse> }

/** The phones that get push messages, by the token that stands for each. */
export const newDevices = () => new Map<string, Device>()

const newDevice = (): Device => ({ topics: new Set(), streams: new Set() })

/** Tells the phone its token, and then each message. */
function stream(devices: World['devices'], known: string | undefined, response: ServerResponse): void {
  // A token that this world does not know is replaced with a new one.
  const token = known && devices.has(known) ? known : randomUUID()
  const device = devices.get(token) ?? newDevice()
  devices.set(token, device)
  response.writeHead(200, {
    'Content-Type': 'text/event-stream',
    'Cache-Control': 'no-store',
    'Set-Cookie': `push=${token}; Path=/push; HttpOnly; SameSite=Strict`,
  })
  response.write(`event: token\ndata: ${token}\n\n`)
  device.streams.add(response)
  // Only the stream goes. The device keeps its token and topics for the next connection.
  response.on('close', () => device.streams.delete(response))
}

/** The push service, which finds a phone again by its cookie. */
export async function servePush(
  { devices }: World,
  request: IncomingMessage,
  response: ServerResponse,
  url: URL,
) {
  const [, token] = /(?:^|; )push=([^;]+)/.exec(request.headers.cookie ?? '') ?? []
  const call = `${request.method} ${url.pathname}`
  if (call === 'GET /push/stream') return stream(devices, token, response)
  const device = devices.get(token ?? '')
  // A phone must have opened its stream first, or there is no device and it gets a 404 too.
  if (call !== 'POST /push/topics' || !device) return send(response, problem(404, `Nothing answers ${call}`))
  const { topic } = Object(await readBody(request))
  device.topics.add(String(topic))
  send(response, plain({ ok: true }))
}

export const deviceActions: DeskAction[] = [
  {
    name: 'message',
    label: 'Send a push message',
    fields: () => ({ type: 'admin', title: 'News', message: 'Tap to read', data: '', tripId: '', topic: '' }),
    labels: { data: 'data, as JSON', topic: 'only to followers of' },
    run({ devices }, { topic = '', ...fields }) {
      // Empty fields are left out: with the presets, only `type`, `title` and `message` remain.
      const data = Object.fromEntries(Object.entries(fields).filter(([, value]) => value))
      const message = {
        id: randomUUID(),
        data: { ...data, send_time: String(Math.floor(Date.now() / 1000)) },
      }
      const receivers = [...devices.values()].filter(({ topics }) => !topic || topics.has(topic))
      for (const { streams } of receivers)
        for (const response of streams) response.write(`data: ${JSON.stringify(message)}\n\n`)
      return message
    },
  },
]
