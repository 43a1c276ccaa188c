import { RunSettings } from '#/base/BuildSettings'
import { readJson } from '#/base/readJson'
import { onExit } from './application'
import { socketAddress } from './siteAddress'

type News = { token?: string; message?: unknown }
type Listener = (news: News) => void

/** Milliseconds until a road that broke opens again. */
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

/** The road on which messages come without Web Push, as from the local back end: only while the application runs. */
export const pushSocket = {
  /** It needs nobody's leave. */
  isAllowed: () => true,

  /** Calls back with the device's token, again whenever the road opens anew, and with each message. */
  listen(listener: Listener): void {
    if (!RunSettings.PUSH_URL) return
    listeners.add(listener)
    if (token) listener({ token })
    if (socket) return
    open()
    onExit(close)
  },

  /** Closes the road until somebody listens anew. */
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
