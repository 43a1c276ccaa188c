import type { IncomingMessage, ServerResponse } from 'node:http'
import { isIP } from 'node:net'
import type { Connect, Plugin, PreviewServer, ViteDevServer } from 'vite'
import { WebSocketServer } from 'ws'
import { readBuildSettings } from '../scripts/buildSettings.ts'
import { serveApi } from './api.ts'
import { acceptLink, liveIn } from './core/broker.ts'
import { worldElsewhere } from './core/origins.ts'
import { acceptDevice } from './core/push.ts'
import { type Build, type World, worldNamed } from './core/World.ts'
import { serveDesk } from './desk/serveDesk.ts'
import { findRoute } from './routes.ts'

type Serve = (world: World, request: IncomingMessage, response: ServerResponse, url: URL) => Promise<void>

/**
 * Finds the world to which a request belongs. The desk's address and its links to pictures can name it as a
 * parameter; all other requests name it in their cookie or by their host.
 */
function worldOf(build: Build, request: IncomingMessage, url: URL): World {
  const named = /^\/(desk|store|pictures|tokens)/.test(url.pathname) && url.searchParams.get('world')
  const [, cookie] = /(?:^|; )world=([^;]+)/.exec(request.headers.cookie ?? '') ?? []
  return worldNamed(named || worldElsewhere(request.headers.host) || cookie || 'main', build)
}

/**
 * Decides who answers a request. If nobody here does, it is for the application's own files, which only exist at its
 * own origin.
 */
function serverOf({ method = 'GET', headers }: IncomingMessage, { pathname }: URL): Serve | undefined {
  if (pathname.startsWith('/api/') || worldElsewhere(headers.host) || findRoute(method, pathname))
    return serveApi
  return /^\/desk(\/|$)/.test(pathname) ? serveDesk : undefined
}

/**
 * Whether the host is this machine under one of its own names. Somebody could have made another name lead here, and
 * then his page would count as the application's own.
 */
function isOwnName(host = ''): boolean {
  const name = host.replace(/:\d+$/, '')
  return /^(.+\.)?localhost$/.test(name) || isIP(name.replace(/[[\]]/g, '')) > 0
}

/**
 * Whether the request comes from a foreign page. Otherwise any page in the same browser could use the desk and read the
 * driver's inbox.
 */
const isForeign = ({ headers: { origin, host } }: IncomingMessage) =>
  !isOwnName(host) || (origin !== undefined && origin.split('//')[1] !== host)

const middleware =
  (build: Build): Connect.NextHandleFunction =>
  (request, response, next) => {
    const url = new URL(request.originalUrl ?? '/', 'http://localhost')
    const serve = serverOf(request, url)
    if (serve === serveDesk && isForeign(request)) response.writeHead(403).end()
    else if (serve) serve(worldOf(build, request, url), request, response, url).catch(next)
    else next()
  }

const sockets = new WebSocketServer({ noServer: true })
const links = new Map([
  ['/mqtt', acceptLink],
  ['/push', acceptDevice],
])

function attach({ middlewares, config, httpServer }: ViteDevServer | PreviewServer): void {
  const build = readBuildSettings(config.mode)
  middlewares.use(middleware(build))
  // Other links belong to the development server, so they are left alone.
  httpServer?.on('upgrade', (request, socket, head) => {
    const url = new URL(request.url ?? '/', 'http://localhost')
    const accept = links.get(url.pathname)
    if (!accept) return
    if (isForeign(request)) return void socket.end('HTTP/1.1 403 Forbidden\r\n\r\n')
    const world = worldOf(build, request, url)
    const open = () =>
      sockets.handleUpgrade(request, socket, head, connection => accept(world, connection, request))
    const { isAnswering, openingTime } = liveIn(world)
    if (accept !== acceptLink || (isAnswering && !openingTime)) return open()
    socket.on('error', () => {})
    // Otherwise gives no answer at all, as on a dead line: the phone does not even learn that its link was refused.
    if (isAnswering) setTimeout(open, openingTime * 1000)
  })
}

/** The local back end: a small stand-in for the platform, on the same port as the application. */
export const localBackend = (): Plugin => ({
  name: 'local-backend',
  configureServer: attach,
  configurePreviewServer: attach,
})
