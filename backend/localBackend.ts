import type { IncomingMessage, ServerResponse } from 'node:http'
import type { Connect, Plugin, PreviewServer, ViteDevServer } from 'vite'
import { serveApi } from './api.ts'
import { serveDesk } from './desk/serveDesk.ts'
import { type World, worldNamed } from './World.ts'

type Serve = (world: World, request: IncomingMessage, response: ServerResponse, url: URL) => Promise<void>

/** The desk's address may name the world to look at; everything else says it in its cookie. */
function worldOf(request: IncomingMessage, url: URL): World {
  const named = url.pathname.startsWith('/desk') && url.searchParams.get('world')
  const [, cookie] = /(?:^|; )world=([^;]+)/.exec(request.headers.cookie ?? '') ?? []
  return worldNamed(named || cookie || 'main')
}

const middleware =
  (serve: Serve): Connect.NextHandleFunction =>
  (request, response, next) => {
    const url = new URL(request.originalUrl ?? '/', 'http://localhost')
    serve(worldOf(request, url), request, response, url).catch(next)
  }

function attach({ middlewares }: ViteDevServer | PreviewServer): void {
  middlewares.use('/api', middleware(serveApi))
  middlewares.use('/desk', middleware(serveDesk))
}

/** The smallest true stand-in for the platform, on the application's own port. */
export const localBackend = (): Plugin => ({
  name: 'local-backend',
  configureServer: attach,
  configurePreviewServer: attach,
})
