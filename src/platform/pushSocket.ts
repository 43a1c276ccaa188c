import { RunSettings } from '#/base/BuildSettings'
import { readJson } from '#/base/readJson'
import { onExit } from './application'
import { socketAddress } from './siteAddress'

type News = { token?: string; message?: unknown }
type Listener = (news: News) => void

/** Milliseconds until a broken connection is opened again. */
const PAUSE = 5000

const listeners = new Set<Listener>()
const topics = new Set<string>()
let token: string | undefined
let socket: WebSocket | undefined
let timer: ReturnType<typeof setTimeout> | undefined

const follow = (topic: string) => socket?.send(JSON.stringify({ topic }))

function open(): void {
  socket = new WebSocket(socketAddress(RunSettings.PUSH_URL ?? ''))
  socket.onopen = () => topics.forEach(follow)
  socket.onmessage = ({ data }) => {
    const news = readJson<News>(data)
    token = news.token ?? token
    for (const listener of listeners) listener(news)
  }
  socket.onclose = () => {
    if (navigator.onLine) timer = setTimeout(open, PAUSE)
    else window.addEventListener('online', open, { once: true })
  }
}

function close(): void {
  clearTimeout(timer)
  window.removeEventListener('online', open)
  if (!socket) return
  socket.onclose = null
  socket.close()
}

/**
 * Push messages over a WebSocket, where there is no Web Push, as with the local back end. They come only while the
 * application runs.
 */
export const pushSocket = {
  /** A WebSocket needs no permission from the driver. */
  isAllowed: () => true,

  noteAllowed(): void {},

  /** Calls back with each message, and with the phone's token each time that the connection opens. */
  listen(listener: Listener): void {
    if (!RunSettings.PUSH_URL) return
    listeners.add(listener)
    if (token) listener({ token })
    if (socket) return
    open()
    onExit(close)
  },

  /** Closes the connection until `listen` is called again. */
  leave(): void {
    close()
    socket = undefined
    token = undefined
  },

  subscribe(topic: string): void {
    topics.add(topic)
    if (socket?.readyState === WebSocket.OPEN) follow(topic)
  },
}
