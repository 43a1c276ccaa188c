import { readFile } from 'node:fs/promises'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { transformWithOxc } from 'vite'
import { plain, readBody, send } from '../http.ts'
import { pushActions } from '../push.ts'
import type { World } from '../World.ts'
import type { DeskAction } from './DeskAction.ts'
import { deskPage } from './deskPage.ts'

const actions: DeskAction[] = [...pushActions]

function sendFile(response: ServerResponse, type: string, text: string): void {
  response.writeHead(200, { 'Content-Type': `${type}; charset=utf-8` })
  response.end(text)
}

/** Sends what the log holds, and then each entry as it comes or changes. */
function streamLog({ log }: World, response: ServerResponse): void {
  response.writeHead(200, { 'Content-Type': 'text/event-stream', 'Cache-Control': 'no-store' })
  const tell = (entry: unknown) => response.write(`data: ${JSON.stringify(entry)}\n\n`)
  response.write('\n')
  log.entries.forEach(tell)
  response.on('close', log.follow(tell))
}

const pages: Record<string, (world: World, response: ServerResponse) => unknown> = {
  '': (world, response) => sendFile(response, 'text/html', deskPage(world.name, actions)),
  async 'page.js'(_, response) {
    const source = await readFile(new URL('./page.ts', import.meta.url), 'utf8')
    sendFile(response, 'text/javascript', (await transformWithOxc(source, 'page.ts')).code)
  },
  events: streamLog,
  log: (world, response) => send(response, plain(world.log.entries)),
}

async function act(world: World, action: DeskAction, request: IncomingMessage): Promise<unknown> {
  const given = (await readBody(request)) as Record<string, string> | ''
  const fields = { ...action.fields, ...(given || undefined) }
  world.log.add('desk', action.label, fields)
  return action.run(world, fields)
}

/** The desk: what the application sends, and a button for each thing that the outside world can do. */
export async function serveDesk(world: World, request: IncomingMessage, response: ServerResponse, url: URL) {
  const name = url.pathname.replace(/^\/desk\/?/, '')
  const page = request.method === 'GET' && pages[name]
  const action = request.method === 'POST' && actions.find(each => each.name === name)
  if (page) await page(world, response)
  else if (action) send(response, plain(await act(world, action, request)))
  else send(response, { status: 404, body: `The desk has no "${name}"` })
}
