import type { IncomingMessage, ServerResponse } from 'node:http'
import { type ApiRequest, type Reply, readBody, readParams, send } from './http.ts'
import { findRoute } from './routes.ts'
import type { World } from './World.ts'

const unknownPath = (path: string): Reply => ({
  status: 404,
  body: { status: 0, message: `Nothing answers ${path}` },
})

async function answerOf(world: World, request: ApiRequest): Promise<Reply> {
  const found = findRoute(request.method, request.path)
  if (!found) return unknownPath(request.path)
  try {
    return await found.route.answer(world, { ...request, ids: found.ids })
  } catch (error) {
    console.error(error)
    return { status: 500, body: { status: 0, message: String(error) } }
  }
}

/** Answers one call of the application, and shows it at the desk from the moment it arrives. */
export async function serveApi(world: World, incoming: IncomingMessage, response: ServerResponse, url: URL) {
  const { method = 'GET', headers } = incoming
  const body = await readBody(incoming)
  const query = readParams(url.searchParams)
  const params = { ...query, ...(body && typeof body === 'object' ? body : undefined) }
  const request: ApiRequest = { method, path: url.pathname, ids: {}, params, headers, body }

  const details = { query, body, headers }
  const entry = findRoute(method, request.path)?.route.writesLog
    ? undefined
    : world.log.add('request', `${method} ${request.path}`, details)
  const reply = await answerOf(world, request)
  if (entry) {
    const { status } = reply
    world.log.change(entry, { failed: status >= 400, details: { status, reply: reply.body, ...details } })
  }
  send(response, reply)
}
