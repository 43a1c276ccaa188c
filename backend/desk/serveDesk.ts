/*
 * Answers requests under `/desk`: a GET picks a page by the rest of the path, a POST picks an
 * action by its name, and all else gets a 404. An action's outcome goes into the world's log, and
 * each open event stream follows that log. A new entry thus brings the entry and a fresh state to
 * each open desk.
 */
import { readFile } from 'node:fs/promises'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { transformWithOxc } from 'vite'
import type { DeskAction } from '../core/DeskAction.ts'
import { file, plain, problem, type Reply, readBody, send } from '../core/http.ts'
import type { World } from '../core/World.ts'
import { features } from '../features.ts'
import { deskPage } from './deskPage.ts'
import { deskStateOf } from './deskState.ts'
import { driverRows } from './driverRows.ts'

const actions = features.flatMap(feature => feature.actions ?? [])

/** Sends the whole log, then each entry that is new or has changed, and with it the present state of the desk. */
function streamLog(world: World, response: ServerResponse): void {
  response.writeHead(200, { 'Content-Type': 'text/event-stream', 'Cache-Control': 'no-store' })
  // The empty line ends an event. `JSON.stringify` escapes line breaks, so the data stays on one
  // line as the format demands.
  const tell = (entry: unknown) => response.write(`data: ${JSON.stringify(entry)}\n\n`)
  const tellState = () => response.write(`event: state\ndata: ${JSON.stringify(deskStateOf(world))}\n\n`)
  response.write('\n')
  world.log.entries.forEach(tell)
  tellState()
  const unfollow = world.log.follow(entry => {
    tell(entry)
    tellState()
  })
  // Otherwise the log would go on calling back for a page that has gone.
  response.on('close', unfollow)
}

const pages: Record<string, (world: World, response: ServerResponse) => unknown> = {
  '': (world, response) => send(response, file('text/html', deskPage(world, features))),
  async 'page.js'(_, response) {
    // Read anew on each request, so an edit to the script shows after a reload, without a restart.
    const source = await readFile(new URL('./page.ts', import.meta.url), 'utf8')
    send(response, file('text/javascript', (await transformWithOxc(source, 'page.ts')).code))
  },
  events: streamLog,
  log: (world, response) => send(response, plain(world.log.entries)),
  state: (world, response) => send(response, plain(deskStateOf(world))),
  drivers: (world, response) => send(response, plain(driverRows(world))),
}

async function act(world: World, action: DeskAction, request: IncomingMessage): Promise<Reply> {
  // A POST without a body gives an empty object, and the action then runs on its presets alone.
  const given = Object((await readBody(request)).body || undefined) as Record<string, string>
  const fields = Object.fromEntries(
    Object.entries(action.fields(world)).map(([name, value]) => [name, String(value)]),
  )
  // A misspelt field is refused, since otherwise its preset would be used without a word.
  const unknown = Object.keys(given).find(name => !(name in fields))
  if (unknown) return problem(400, `"${action.name}" has no field "${unknown}"`)
  try {
    const result = await action.run(world, { ...fields, ...given })
    // Added after the run, because the entry makes the streams send the state, which must already
    // contain the change.
    world.log.add('desk', action.label, given)
    return plain(result)
  } catch (error) {
    world.log.add('desk', `${action.label}: ${error}`, given, true)
    return problem(400, String(error))
  }
}

/**
 * Serves the desk's page, which shows what the application sends and has a button for each thing that the outside world
 * can do.
 */
export async function serveDesk(world: World, request: IncomingMessage, response: ServerResponse, url: URL) {
  const name = url.pathname.replace(/^\/desk\/?/, '')
  const page = request.method === 'GET' && pages[name]
  const action = request.method === 'POST' && actions.find(each => each.name === name)
  if (page) await page(world, response)
  else if (action) send(response, await act(world, action, request))
  else send(response, problem(404, `The desk has no "${name}"`))
}
