import type { IncomingMessage, ServerResponse } from 'node:http'
import type { Connect, Plugin, PreviewServer, ViteDevServer } from 'vite'
import { WebSocketServer } from 'ws'
import { readBuildSettings } from '../scripts/buildSettings.ts'
import { serveApi } from './api.ts'
import { acceptLink } from './core/broker.ts'
import { acceptDevice } from './core/push.ts'
import { type Build, type World, worldNamed } from './core/World.ts'
import { serveDesk } from './desk/serveDesk.ts'

type Serve = (world: World, request: IncomingMessage, response: ServerResponse, url: URL) => Promise<void>

/** The desk's address may name the world to look at; everything else says it in its cookie. */
function worldOf(build: Build, request: IncomingMessage, url: URL): World {
  const named = url.pathname.startsWith('/desk') && url.searchParams.get('world')
  const [, cookie] = /(?:^|; )world=([^;]+)/.exec(request.headers.cookie ?? '') ?? []
  return worldNamed(named || cookie || 'main', build)
}

const middleware =
  (build: Build, serve: Serve): Connect.NextHandleFunction =>
  (request, response, next) => {
    const url = new URL(request.originalUrl ?? '/', 'http://localhost')
    serve(worldOf(build, request, url), request, response, url).catch(next)
  }

const sockets = new WebSocketServer({ noServer: true })
const links = new Map([
  ['/mqtt', acceptLink],
  ['/push', acceptDevice],
])

function attach({ middlewares, config, httpServer }: ViteDevServer | PreviewServer): void {
  const build = readBuildSettings(config.mode)
  middlewares.use('/api', middleware(build, serveApi))
  middlewares.use('/desk', middleware(build, serveDesk))
  // The development server has links of its own to the page.
  httpServer?.on('upgrade', (request, socket, head) => {
    const url = new URL(request.url ?? '/', 'http://localhost')
    const accept = links.get(url.pathname)
    if (!accept) return
    sockets.handleUpgrade(request, socket, head, connection =>
      accept(worldOf(build, request, url), connection, request, build),
    )
  })
}

/** The smallest true stand-in for the platform, on the application's own port. */
export const localBackend = (): Plugin => ({
  name: 'local-backend',
  configureServer: attach,
  configurePreviewServer: attach,
})
