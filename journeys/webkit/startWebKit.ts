import { type ChildProcess, type SpawnOptions, spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdir, mkdtemp, readdir, readFile, rm, writeFile } from 'node:fs/promises'
import { type AddressInfo, createServer } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Readable } from 'node:stream'
import { findWebKit } from '../../scripts/webkit.mjs'
import { expect, PATIENCE } from '../journey'

const PHONE = { width: 390, height: 844 }

/** The files that set up a window, in the folder of its toolkit. */
const WINDOW = {
  // Else its own bars would keep it wider than a phone.
  'gtk.css': '* { min-width: 0; min-height: 0; margin: 0; border: 0; padding: 0; font-size: 1px }',
  // The page then hears that its user wants less motion.
  'settings.ini': '[Settings]\ngtk-enable-animations=false',
}

const running = new Set<ChildProcess>()
// A process that ends early runs no clean-up, and its browsers would stay.
process.on('exit', () => {
  for (const child of running) child.kill('SIGKILL')
})

function start(program: string, args: string[], options: SpawnOptions): ChildProcess {
  const child = spawn(program, args, options)
  running.add(child)
  child.once('exit', () => running.delete(child))
  return child
}

async function endProcess(child: ChildProcess): Promise<void> {
  if (!running.has(child)) return
  child.kill('SIGKILL')
  await once(child, 'exit')
}

async function findFreePort(): Promise<number> {
  const server = createServer().listen(0, '127.0.0.1')
  await once(server, 'listening')
  const { port } = server.address() as AddressInfo
  server.close()
  await once(server, 'close')
  return port
}

/** Starts a screen that nobody sees, and tells its name. */
async function startScreen(program: string) {
  const screen = start(program, ['-displayfd', '3', '-screen', '0', '800x1200x24', '-nolisten', 'tcp'], {
    stdio: ['ignore', 'ignore', 'ignore', 'pipe'],
  })
  const [number] = await once(screen.stdio[3] as Readable, 'data')
  return { screen, name: `:${String(number).trim()}` }
}

/** The ids of all processes that this one has started, and those that they have started. */
async function startedBy(id: number): Promise<number[]> {
  const lists = await readdir(`/proc/${id}/task`).catch(() => [])
  const texts = lists.map(task => readFile(`/proc/${id}/task/${task}/children`, 'utf8').catch(() => ''))
  const children = (await Promise.all(texts)).flatMap(text => text.split(' ').filter(Boolean).map(Number))
  return [...children, ...(await Promise.all(children.map(startedBy))).flat()]
}

/**
 * Ends the browser's process for the network and the databases, as an iPhone may do in a sleep. The browser starts another
 * one.
 */
async function endStorage({ pid = 0 }: ChildProcess): Promise<void> {
  for (const id of await startedBy(pid))
    if ((await readFile(`/proc/${id}/comm`, 'utf8').catch(() => '')).startsWith('WebKitNetwork'))
      process.kill(id, 'SIGKILL')
}

export type Call = (method: 'GET' | 'POST' | 'DELETE', path: string, body?: object) => Promise<unknown>

/** Gives the page the size of a phone. The window's bars take some of its height. */
async function fitWindow(call: Call): Promise<void> {
  const read = { script: 'return { width: innerWidth, height: innerHeight }', args: [] }
  const sizeOfPage = async () => (await call('POST', '/execute/sync', read)) as typeof PHONE
  await call('POST', '/window/rect', PHONE)
  await expect.poll(async () => (await sizeOfPage()).width).toBe(PHONE.width)
  const bars = PHONE.height - (await sizeOfPage()).height
  await call('POST', '/window/rect', { ...PHONE, height: PHONE.height + bars })
  await expect.poll(sizeOfPage).toEqual(PHONE)
}

/** Opens a window of WebKit with this user agent. `call` sends it a command of the WebDriver protocol. */
export async function startWebKit(
  userAgent: string,
): Promise<{ call: Call; endStorage(): Promise<void>; end(): Promise<void> }> {
  const programs = findWebKit()
  if (!programs) throw new Error('WebKit is not installed')
  const folder = await mkdtemp(join(tmpdir(), 'webkit-'))
  await mkdir(join(folder, 'gtk-3.0'))
  for (const [file, text] of Object.entries(WINDOW)) await writeFile(join(folder, 'gtk-3.0', file), text)
  const { screen, name } = await startScreen(programs.screen)
  const port = await findFreePort()
  const driver = start(programs.driver, [`--port=${port}`], {
    stdio: 'ignore',
    env: {
      ...process.env,
      DISPLAY: name,
      GDK_BACKEND: 'x11',
      // The page then speaks American English, as in other browsers.
      LC_ALL: 'C',
      HOME: folder,
      XDG_CACHE_HOME: folder,
      XDG_CONFIG_HOME: folder,
      XDG_DATA_HOME: folder,
    },
  })

  let session = ''
  const call: Call = async (method, path, body = {}) => {
    const reply = await fetch(`http://127.0.0.1:${port}${session}${path}`, {
      method,
      body: method === 'POST' ? JSON.stringify(body) : undefined,
      signal: AbortSignal.timeout(PATIENCE),
    })
    const { value } = (await reply.json()) as { value: { error?: string; message?: string } }
    if (!reply.ok) throw new Error(`${method} ${path}: ${value.error}. ${value.message}`)
    return value
  }

  async function end(): Promise<void> {
    if (session) await call('DELETE', '').catch(() => {})
    // The browser ends with its screen in any case.
    await Promise.all([driver, screen].map(endProcess))
    await rm(folder, { recursive: true, force: true, maxRetries: 20 })
  }

  const args = ['--automation', `--user-agent=${userAgent}`]
  const options = { 'webkitgtk:browserOptions': { binary: programs.browser, args } }
  try {
    await expect.poll(() => call('GET', '/status').catch(String)).toMatchObject({ ready: true })
    const opened = await call('POST', '/session', { capabilities: { alwaysMatch: options } })
    session = `/session/${(opened as { sessionId: string }).sessionId}`
    await call('POST', '/timeouts', { script: PATIENCE, pageLoad: PATIENCE })
    await fitWindow(call)
  } catch (error) {
    await end()
    throw error
  }
  return { call, endStorage: () => endStorage(driver), end }
}
