import { randomUUID } from 'node:crypto'
import { setTimeout } from 'node:timers/promises'
import { type Browser, type BrowserContext, chromium, type Page } from 'playwright'
import { expect as playwrightExpect } from 'playwright/test'
import { test as base, inject } from 'vitest'
import { drawNothing } from '#/testing/drawNothing'
import type { LogEntry } from '../backend/core/WorldLog'
import type { DeskState } from '../backend/desk/deskState'
import type { DriverRow } from '../backend/desk/driverRows'
import { town } from '../backend/town/town'
import { findChromium, testChromium } from '../scripts/chromium.mjs'
import { giveFinger } from '../scripts/finger.mjs'
import { followSteps } from './followSteps'
import { changeTimers } from './timers'

/** Milliseconds that a busy machine may need for any one step. */
export const PATIENCE = 120_000

/** Milliseconds for which a toast tells of a success. */
const SHORT_MESSAGE = 2750

export const expect = playwrightExpect.configure({ timeout: PATIENCE })

/** Refusals belong to some journeys, as do links that a freeze or flight mode ends. What is missing is caught apart. */
const EXPECTED = /^Failed to load resource|^WebSocket .*(Back-Forward Cache|ERR_INTERNET_DISCONNECTED)/

/** Whether somebody wants to watch. */
export const isShown = !!process.env.SHOW

/** Whether traces hold the page as it was at each step. That takes a tenth of all the processor time. */
const isRecorded = !!process.env.SNAPSHOTS

/** What goes wrong in the page without stopping the journey. */
function followFaults(page: Page): string[] {
  const faults: string[] = []
  page.on('pageerror', error => faults.push(String(error)))
  page.on('console', message => {
    if (message.type() === 'error' && !EXPECTED.test(message.text())) faults.push(message.text())
  })
  page.on('response', response => {
    const request = response.request()
    // For an address that it does not know the server sends the page itself.
    const isPage =
      response.headers()['content-type']?.includes('html') && request.resourceType() !== 'document'
    if (response.status() === 404 || (isPage && request.method() === 'GET'))
      faults.push(`Nothing at ${response.url()}`)
  })
  return faults
}

export const HINTS = ['Select services to start', 'Click go online to begin']

/** The home explains itself the first time. One handler for both hints would wait for the second to go away. */
export async function acknowledgeHints(page: Page, ...names: string[]): Promise<void> {
  for (const name of names) {
    const hint = page.getByRole('dialog', { name })
    // It may go by itself meanwhile. One that stays will be in the way of the next touch.
    const acknowledge = () => hint.getByRole('button').click({ timeout: 2000 })
    await page.addLocatorHandler(hint, () => acknowledge().catch(() => {}), { noWaitAfter: true })
  }
}

/** The outside world, as the desk page works it. */
function deskOf({ request }: BrowserContext) {
  const drivers = async (): Promise<DriverRow[]> => (await request.get('/desk/drivers')).json()
  return {
    async do(action: string, fields: Record<string, string> = {}): Promise<unknown> {
      const response = await request.post(`/desk/${action}`, { data: fields })
      if (!response.ok()) throw new Error(await response.text())
      return response.json()
    },
    async log(): Promise<LogEntry[]> {
      return (await request.get('/desk/log')).json()
    },
    /** The rows of a feature's panel. */
    async panel(title: string) {
      const { panels }: DeskState = await (await request.get('/desk/state')).json()
      return panels[title]
    },
    /** The driver in this state, such as "ready" or "blocked". */
    async driver(state: string): Promise<DriverRow> {
      const driver = (await drivers()).find(each => each.state === state)
      if (!driver) throw new Error(`No driver is "${state}"`)
      return driver
    },
    /** The code that was last sent to him. */
    async codeOf({ phone_number }: DriverRow): Promise<string> {
      return (await drivers()).find(each => each.phone_number === phone_number)?.code ?? ''
    },
  }
}

export type Desk = ReturnType<typeof deskOf>

/** The names of the routes that the application opens, as it tells them to its analytics. */
function followRoutes(page: Page): ReadonlySet<string> {
  const routes = new Set<string>()
  page.on('request', request => {
    if (!request.url().endsWith('/api/analytics')) return
    const { name, params } = request.postDataJSON()
    if (name !== 'screen_view') return
    routes.add(params.screen_name)
    // Of the two only the inner one is told, unless it is late.
    if (params.screen_name === 'MainHome') routes.add('Home')
  })
  return routes
}

type Owner = {
  browser: Browser
  steps: ReturnType<typeof followSteps>
  world: string
  address: string
  serviceWorkers: 'allow' | 'block'
  isDrawn: boolean
}

async function newPhone({
  browser,
  steps,
  world,
  address,
  serviceWorkers,
  isDrawn,
}: Owner): Promise<BrowserContext> {
  const phone = await browser.newContext({
    baseURL: address,
    viewport: { width: 390, height: 844 },
    hasTouch: true,
    isMobile: true,
    geolocation: town,
    permissions: ['geolocation'],
    // Between two programs on one machine it costs more to pack the files than to send them.
    extraHTTPHeaders: { 'accept-encoding': 'identity' },
    // The map then jumps instead of gliding.
    reducedMotion: isDrawn ? 'no-preference' : 'reduce',
    serviceWorkers,
    logger: steps.logger,
  })
  steps.follow(phone)
  phone.setDefaultTimeout(PATIENCE)
  await giveFinger(phone)
  // Whoever looks now and then, as a busy machine does, would miss the shortest messages.
  await phone.addInitScript(changeTimers, { waits: [SHORT_MESSAGE], times: 3 })
  if (!isDrawn) await phone.addInitScript(drawNothing)
  await phone.addCookies([{ name: 'world', value: world, url: address }])
  return phone
}

/** What a journey does to replies may still be at work as it ends, and fails then without any harm. */
async function closePhone(phone: BrowserContext): Promise<void> {
  await Promise.all(phone.pages().map(page => page.unrouteAll({ behavior: 'ignoreErrors' })))
  await phone.close()
}

/** Nothing else limits what follows a journey. */
async function inTime(work: Promise<void>): Promise<void> {
  const limit = setTimeout(PATIENCE, 'late', { ref: false })
  if ((await Promise.race([work, limit])) === 'late') throw new Error('The browser does not answer any more')
}

/** A test in which a driver walks through the built application, with a phone and a platform of his own. */
export const journey = base
  // biome-ignore lint/correctness/noEmptyPattern: vitest reads from the pattern which fixtures are wanted
  .extend('browser', { scope: 'worker' }, async ({}, { onCleanup }) => {
    const withWindows = { executablePath: findChromium(), headless: false }
    const browser = await chromium.launch({ ...testChromium, ...(isShown && withWindows) })
    onCleanup(() => browser.close())
    return browser
  })
  .extend('world', async () => randomUUID())
  .extend('address', { scope: 'file' }, async () => inject('address'))
  // A worker would fetch the whole build for each phone, and hide the page's requests from `route`.
  .extend('serviceWorkers', async (): Promise<Owner['serviceWorkers']> => 'block')
  /** Whether the phone draws its maps and each movement: without a graphics card that costs as much as all the rest. */
  .extend('isDrawn', async () => false)
  /** Milliseconds without any step after which it is given up. */
  .extend('standstill', async () => 300_000)
  // The address is asked for only because some builds are made first, which takes a busy machine its time.
  .extend('steps', async ({ task, standstill, address: _ }, { onCleanup }) => {
    const steps = followSteps(task.context.giveUp, standstill)
    onCleanup(steps.end)
    return steps
  })
  .extend('phone', async ({ browser, steps, world, address, serviceWorkers, isDrawn }, { onCleanup }) => {
    const phone = await newPhone({ browser, steps, world, address, serviceWorkers, isDrawn })
    // Requests come when a journey wants them.
    await phone.request.post('/desk/autopilot', { data: { on: 'N' } })
    await phone.request.post('/desk/map', { data: { on: isDrawn ? 'Y' : 'N' } })
    onCleanup(() => inTime(closePhone(phone)))
    return phone
  })
  /** On another phone, on which nobody has signed in yet. */
  .extend('otherPage', async ({ browser, steps, world, address, serviceWorkers, isDrawn }, { onCleanup }) => {
    const phone = await newPhone({ browser, steps, world, address, serviceWorkers, isDrawn })
    onCleanup(() => inTime(closePhone(phone)))
    return phone.newPage()
  })
  .extend('desk', async ({ phone }) => deskOf(phone))
  // In a window of its own: of two pages in one the browser draws the hidden one but now and then.
  .extend('deskPage', async ({ browser, steps, world, address }, { onCleanup }) => {
    const page = await browser.newPage({ logger: steps.logger })
    page.setDefaultTimeout(PATIENCE)
    onCleanup(() => inTime(page.context().close()))
    await page.goto(`${address}desk?world=${world}`)
    return page
  })
  .extend('page', async ({ phone, task }, { onCleanup }) => {
    await phone.tracing.start({ snapshots: isRecorded })
    const page = await phone.newPage()
    const faults = followFaults(page)
    await acknowledgeHints(page, ...HINTS)
    // An error is told with its journey. What is printed may go to another that runs beside it, and be silenced there.
    onCleanup(async () => {
      if (!task.result?.errors && faults.length === 0) return phone.tracing.stop()
      const path = `traces/${task.name.replace(/\W+/g, '-')}.zip`
      const shown = await page.locator('body').ariaSnapshot({ timeout: 10_000 }).catch(String)
      const trace = await phone.tracing
        .stop({ path })
        .then(() => `npx playwright show-trace --port 0 ${path}`, String)
      throw new Error(
        [
          ...(faults.length > 0 ? ['Faults in the page:', ...faults] : []),
          `At the end the page showed:\n${shown}`,
          `Its trace: ${trace}`,
        ].join('\n'),
      )
    })
    return page
  })
  .extend('routes', async ({ page, desk }) => {
    await desk.do('configure', { cm_021: 'Y' })
    return followRoutes(page)
  })
