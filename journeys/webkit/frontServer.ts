import { once } from 'node:events'
import { readFile } from 'node:fs/promises'
import { createServer, type IncomingMessage, request as passOn, type ServerResponse } from 'node:http'
import { createRequire } from 'node:module'
import { type AddressInfo, connect, type Socket } from 'node:net'
import { dirname, join } from 'node:path'
import { text } from 'node:stream/consumers'

/**
 * Addresses that begin so are the journey's own. There the page finds the engine that looks for elements, and reports its
 * faults.
 */
export const OWN = '/journey/'

/**
 * Here a page names the files that the network loses from now on, by a part of their address. The answer says how many
 * were lost so far.
 */
export const LOSE = `${OWN}lose`

/** From a call to this address on, the server has a newer service worker. */
export const RENEW = `${OWN}renew`

/** Here a page fetches scripts, runs them, and posts what they give. */
export const ERRANDS = `${OWN}errands`

const engineFolder = dirname(createRequire(import.meta.url).resolve('ivya'))

async function sendEngine(path: string, response: ServerResponse): Promise<void> {
  const file = await readFile(join(engineFolder, path.slice(OWN.length)))
  response.writeHead(200, { 'content-type': 'text/javascript' }).end(file)
}

type Behind = {
  address: string
  world: string
  /** Runs before all others in each page, and in each worker. */
  first: { page: string; worker: string }
}

/**
 * Stands before the application's server, because WebDriver cannot run a script before those of a page. This puts one
 * first into each page and each worker, and tells the server whose platform the phone belongs to.
 */
export async function startFrontServer({ address, world, first }: Behind) {
  const { hostname, port } = new URL(address)
  const headersOf = ({ headers }: IncomingMessage) => ({
    ...headers,
    cookie: `world=${world}`,
    // On one machine it takes longer to compress the files than to send them.
    'accept-encoding': 'identity',
  })

  let release = 0

  async function sendChanged(answer: IncomingMessage, isPage: boolean, response: ServerResponse) {
    const { 'content-length': _, ...headers } = answer.headers
    response.writeHead(answer.statusCode ?? 502, headers)
    const body = await text(answer)
    const script = `<script>${first.page}</script>`
    const worker = `${first.worker}/* ${release} */${body}`
    response.end(isPage ? body.replace('<head>', head => head + script) : worker)
  }

  const faults: string[] = []
  let lost = ''
  let losses = 0

  let errand: { script: string; onResult(result: unknown): void } | undefined

  async function passErrand(request: IncomingMessage, response: ServerResponse): Promise<void> {
    if (request.method === 'POST') {
      errand?.onResult(JSON.parse(await text(request)))
      errand = undefined
    }
    response.end(request.method === 'POST' ? '' : errand?.script)
  }

  const server = createServer((request, response) => {
    const { method, url: path = '/', headers } = request
    if (path === ERRANDS) return void passErrand(request, response)
    const target = String(headers['sec-fetch-dest'])
    if (path === OWN) return void text(request).then(fault => faults.push(fault) && response.end())
    if (path === LOSE)
      return void text(request).then(part => {
        lost = part
        response.end(String(losses))
      })
    if (path === RENEW) return void response.end(String(++release))
    if (lost && path.includes(lost)) {
      losses++
      return void response.destroy()
    }
    if (path.startsWith(OWN)) return void sendEngine(path, response)
    const question = passOn({ hostname, port, method, path, headers: headersOf(request) }, answer => {
      const isPage = !!answer.headers['content-type']?.startsWith('text/html')
      // For an unknown address the server sends the application's page. The browser asks for an icon by itself.
      if (
        (answer.statusCode === 404 && path !== '/favicon.ico') ||
        (isPage && /script|image|font|audio/.test(target))
      )
        faults.push(`Nothing at ${path}`)
      // When WebKit looks for a newer service worker, it does not say what the file is for.
      if (isPage || /worker/.test(target) || headers['service-worker'])
        return void sendChanged(answer, isPage, response).catch(() => response.destroy())
      response.writeHead(answer.statusCode ?? 502, answer.headers)
      answer.pipe(response)
    })
    question.on('error', () => response.destroy())
    response.on('close', () => question.destroy())
    request.pipe(question)
  })

  const links = new Set<Socket>()
  server.on('upgrade', (request, page: Socket) => {
    const platform = connect(Number(port), hostname)
    const lines = Object.entries(headersOf(request)).map(([name, value]) => `${name}: ${value}\r\n`)
    platform.write(`GET ${request.url} HTTP/1.1\r\n${lines.join('')}\r\n`)
    page.pipe(platform).pipe(page)
    links.add(page)
    for (const end of [page, platform]) {
      end.on('error', () => {})
      end.on('close', () => {
        links.delete(page)
        page.destroy()
        platform.destroy()
      })
    }
  })

  server.listen(0, 'localhost')
  await once(server, 'listening')
  return {
    address: `http://localhost:${(server.address() as AddressInfo).port}/`,
    faults,
    /** Has the page run a script once it asks for one. The script calls `done` with its result. */
    run: (script: string) =>
      new Promise(onResult => {
        errand = { script, onResult }
      }),
    end(): void {
      for (const link of links) link.destroy()
      server.closeAllConnections()
      server.close()
    },
  }
}
