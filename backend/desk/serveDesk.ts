import { readFile } from 'node:fs/promises'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { transformWithOxc } from 'vite'
import { areaActions } from '../core/areas.ts'
import { brokerActions } from '../core/broker.ts'
import { carActions } from '../core/car.ts'
import { companyActions } from '../core/company.ts'
import type { DeskAction } from '../core/DeskAction.ts'
import { disturbanceActions } from '../core/disturbances.ts'
import { plain, problem, type Reply, readBody, send } from '../core/http.ts'
import { pushActions } from '../core/push.ts'
import type { World } from '../core/World.ts'
import { workActions } from '../features/home/work.ts'
import { tripActions } from '../features/taxi/tripActions.ts'
import { autopilotActions } from '../jobs/autopilot.ts'
import { deskPage } from './deskPage.ts'
import { driverRows } from './driverRows.ts'

const actions: DeskAction[] = [
  ...autopilotActions,
  ...tripActions,
  ...carActions,
  ...workActions,
  ...areaActions,
  ...disturbanceActions,
  ...brokerActions,
  ...pushActions,
  ...companyActions,
]

function sendFile(response: ServerResponse, type: string, text: string): void {
  response.writeHead(200, { 'Content-Type': `${type}; charset=utf-8` })
  response.end(text)
}

/** Sends what the log holds, and then each entry as it comes or changes; with it what the drivers have come to. */
function streamLog(world: World, response: ServerResponse): void {
  response.writeHead(200, { 'Content-Type': 'text/event-stream', 'Cache-Control': 'no-store' })
  const tell = (entry: unknown) => response.write(`data: ${JSON.stringify(entry)}\n\n`)
  const tellDrivers = () => response.write(`event: drivers\ndata: ${JSON.stringify(driverRows(world))}\n\n`)
  response.write('\n')
  world.log.entries.forEach(tell)
  tellDrivers()
  const unfollow = world.log.follow(entry => {
    tell(entry)
    tellDrivers()
  })
  response.on('close', unfollow)
}

const pages: Record<string, (world: World, response: ServerResponse) => unknown> = {
  '': (world, response) => sendFile(response, 'text/html', deskPage(world, actions)),
  async 'page.js'(_, response) {
    const source = await readFile(new URL('./page.ts', import.meta.url), 'utf8')
    sendFile(response, 'text/javascript', (await transformWithOxc(source, 'page.ts')).code)
  },
  events: streamLog,
  log: (world, response) => send(response, plain(world.log.entries)),
  drivers: (world, response) => send(response, plain(driverRows(world))),
}

async function act(world: World, action: DeskAction, request: IncomingMessage): Promise<Reply> {
  const given = Object((await readBody(request)) || undefined) as Record<string, string>
  const fields = Object.fromEntries(
    Object.entries(action.fields(world)).map(([name, value]) => [name, String(value)]),
  )
  const unknown = Object.keys(given).find(name => !(name in fields))
  if (unknown) return problem(400, `"${action.name}" has no field "${unknown}"`)
  const result = await action.run(world, { ...fields, ...given })
  world.log.add('desk', action.label, given)
  return plain(result)
}

/** The desk: what the application sends, and a button for each thing that the outside world can do. */
export async function serveDesk(world: World, request: IncomingMessage, response: ServerResponse, url: URL) {
  const name = url.pathname.replace(/^\/desk\/?/, '')
  const page = request.method === 'GET' && pages[name]
  const action = request.method === 'POST' && actions.find(each => each.name === name)
  if (page) await page(world, response)
  else if (action) send(response, await act(world, action, request))
  else send(response, problem(404, `The desk has no "${name}"`))
}
