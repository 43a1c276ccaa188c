import type { IncomingMessage, ServerResponse } from 'node:http'
import { setTimeout as wait } from 'node:timers/promises'
import { driverOf, faultOf } from './core/callers.ts'
import { disturb, isForPlatform } from './core/disturbances.ts'
import { type ApiRequest, problem, type Reply, readBody, readParams, send } from './core/http.ts'
import { inManner } from './core/manner.ts'
import type { World } from './core/World.ts'
import { findRoute } from './routes.ts'

function answerOf(world: World, request: ApiRequest): Reply | Promise<Reply> {
  const { method, path, headers } = request
  const found = findRoute(method, path)
  if (!found) return problem(404, `Nothing answers ${path}`)
  const { route, ids } = found
  const call = { ...request, params: { ...request.params, ...ids } }

  const fault = route.for === 'anyone' ? undefined : faultOf(world, headers)
  if (fault) return fault
  const missing = route.needs?.find(name => call.params[name] === undefined)
  if (missing) return problem(400, `${missing} is missing`)
  const surplus = route.takesNoMore && Object.keys(request.params).find(name => !route.needs?.includes(name))
  if (surplus) return problem(400, `${surplus} does not belong to this call`)
  if (route.for) return route.answer(world, call, undefined)
  const driver = driverOf(world, call, route.isAboutRider)
  return 'user' in driver ? route.answer(world, call, driver) : driver
}

async function replyTo(world: World, request: ApiRequest): Promise<Reply> {
  try {
    const reply = (await disturb(world, request)) ?? (await answerOf(world, request))
    return reply.headers || !isForPlatform(request) ? reply : { ...reply, body: inManner(world, reply.body) }
  } catch (error) {
    console.error(error)
    return problem(500, String(error))
  }
}

/**
 * In seconds. Each call that changes something takes this long, as over a slow connection: half the time passes before
 * the platform gets the call, half before the phone gets the answer.
 */
const LATE_ANSWERS = Number(process.env.LATE_ANSWERS ?? 0)

const holdUp = (request: ApiRequest) =>
  LATE_ANSWERS > 0 && request.method !== 'GET' && isForPlatform(request) && wait(LATE_ANSWERS * 500)

/** Answers one call of the application, and shows it at the desk from the moment it arrives. */
export async function serveApi(world: World, incoming: IncomingMessage, response: ServerResponse, url: URL) {
  const { method = 'GET', headers } = incoming
  const { body, bytes } = await readBody(incoming)
  const query = readParams(url.searchParams)
  const record = body && typeof body === 'object' ? body : undefined
  // The platform reads the address only if there is no body. All others read both.
  const params = record && isForPlatform({ path: url.pathname }) ? { ...record } : { ...query, ...record }
  const request: ApiRequest = { method, path: url.pathname, params, headers, body, bytes }

  const details = { query, body, headers }
  const entry = findRoute(method, request.path)?.route.writesLog
    ? undefined
    : world.log.add('request', `${method} ${request.path}`, details)
  await holdUp(request)
  const reply = await replyTo(world, request)
  await holdUp(request)
  if (entry) {
    const { status } = reply
    world.log.change(entry, {
      failed: status >= 400,
      details: { status, reply: reply.headers ?? reply.body, ...details },
    })
  }
  send(response, reply)
}
