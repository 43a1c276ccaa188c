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
import { giveFinger } from '../scripts/taps.mjs'
import { followSteps } from './followSteps'
import { noteTold } from './toldTexts'

/** Milliseconds that a busy machine may need for one step. */
export const PATIENCE = 120_000

export const expect = playwrightExpect.configure({ timeout: PATIENCE })

/**
 * Errors that belong to some journeys: refused calls, links that a freeze or flight mode ends, what the phone sends just
 * as its link closes, databases that a journey takes away, and foreign pages that refuse a frame or want to leave it.
 * `followFaults` finds missing files by itself.
 */
const EXPECTED =
  /^Failed to load resource|^WebSocket .*(Back-Forward Cache|ERR_INTERNET_DISCONNECTED|already in CLOSING)|Connection to Indexed Database server lost|^Refused to display .* in a frame|^Unsafe attempt to initiate navigation/

/** Whether the browser shows its windows, for somebody who wants to watch. */
export const isShown = !!process.env.SHOW

/** Whether traces hold the page as it was at each step, which takes a tenth of all processor time. */
const isRecorded = !!process.env.SNAPSHOTS

/** Collects what goes wrong in the page without stopping the journey. */
function followFaults(page: Page): string[] {
  const faults: string[] = []
  page.on('pageerror', error => faults.push(String(error)))
  page.on('console', message => {
    if (message.type() === 'error' && !EXPECTED.test(message.text())) faults.push(message.text())
  })
  page.on('response', response => {
    const request = response.request()
    // For an unknown address the server sends the application's page, so that tells of a missing file, too.
    const isPage =
      response.headers()['content-type']?.includes('html') && request.resourceType() !== 'document'
    if (response.status() === 404 || (isPage && request.method() === 'GET'))
      faults.push(`Nothing at ${response.url()}`)
  })
  return faults
}

export const HINTS = ['Select services to start', 'Click go online to begin']

/**
 * Closes the hints of the first home. Each has a handler of its own, since one for both would wait until both are gone.
 */
export async function acknowledgeHints(page: Page, ...names: string[]): Promise<void> {
  for (const name of names) {
    const hint = page.getByRole('dialog', { name })
    // The hint may go by itself meanwhile. If it stays, this runs again at the next touch.
    const acknowledge = () => hint.getByRole('button').click({ timeout: 2000 })
    await page.addLocatorHandler(hint, () => acknowledge().catch(() => {}), { noWaitAfter: true })
  }
}

/** Plays the outside world, as somebody does at the desk page. */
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
    /** Finds the driver in this state, such as "ready" or "blocked". */
    async driver(state: string): Promise<DriverRow> {
      const driver = (await drivers()).find(each => each.state === state)
      if (!driver) throw new Error(`No driver is "${state}"`)
      return driver
    },
    /** The code that was last sent to this driver. */
    async codeOf({ phone_number }: DriverRow): Promise<string> {
      return (await drivers()).find(each => each.phone_number === phone_number)?.code ?? ''
    },
  }
}

export type Desk = ReturnType<typeof deskOf>

/** Collects the names of the routes that the application opens, from what it tells its analytics. */
function followRoutes(page: Page): ReadonlySet<string> {
  const routes = new Set<string>()
  page.on('request', request => {
    if (!request.url().endsWith('/api/analytics')) return
    const { name, params } = request.postDataJSON()
    if (name !== 'screen_view') return
    routes.add(params.screen_name)
    // The home is two routes, of which usually only the inner one is told.
    if (params.screen_name === 'MainHome') routes.add('Home')
  })
  return routes
}

type Owner = {
  browser: Pick<Browser, 'newContext'>
  steps: ReturnType<typeof followSteps>
  world: string
  address: string
  serviceWorkers: 'allow' | 'block'
  isDrawn: boolean
  isUnaware?: boolean
}

/** Runs in the page: the driver has read that his phone shows him no notices, and how he changes that. */
function makeAware(): void {
  try {
    localStorage.setItem('home-screen-told', 'yes')
  } catch {
    // Some pages have no storage.
  }
}

export async function newPhone({
  browser,
  steps,
  world,
  address,
  serviceWorkers,
  isDrawn,
  isUnaware,
}: Owner): Promise<BrowserContext> {
  const phone = await browser.newContext({
    baseURL: address,
    viewport: { width: 390, height: 844 },
    hasTouch: true,
    isMobile: true,
    geolocation: town,
    permissions: ['geolocation'],
    // On one machine it takes longer to compress the files than to send them.
    extraHTTPHeaders: { 'accept-encoding': 'identity' },
    // The map then jumps instead of gliding.
    reducedMotion: isDrawn ? 'no-preference' : 'reduce',
    serviceWorkers,
    logger: steps.logger,
  })
  steps.follow(phone)
  phone.setDefaultTimeout(PATIENCE)
  await giveFinger(phone)
  await phone.addInitScript(noteTold)
  if (!isDrawn) await phone.addInitScript(drawNothing)
  if (!isUnaware) await phone.addInitScript(makeAware)
  await phone.addCookies([{ name: 'world', value: world, url: address }])
  return phone
}

/** Closes the phone. Routes of the journey may still be at work, and their errors do not matter any more. */
async function closePhone(phone: BrowserContext): Promise<void> {
  await Promise.all(phone.pages().map(page => page.unrouteAll({ behavior: 'ignoreErrors' })))
  await phone.close()
}

/** Limits the work after a journey, which has no other limit. */
async function inTime(work: Promise<void>): Promise<void> {
  const limit = setTimeout(PATIENCE, 'late', { ref: false })
  if ((await Promise.race([work, limit])) === 'late') throw new Error('The browser does not answer any more')
}

/** A test in which a driver uses the built application. Each has a phone and a platform of its own. */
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
  // A service worker would fetch the whole build for each phone, and hide the page's requests from `route`.
  .extend('serviceWorkers', async (): Promise<Owner['serviceWorkers']> => 'block')
  /** Whether the phone draws its maps and movements. Without a graphics card that costs as much as all the rest. */
  .extend('isDrawn', async () => false)
  /** Whether the driver has still to learn that his phone shows him no notices. */
  .extend('isUnaware', async () => false)
  /** Milliseconds without any step after which a journey is given up. */
  .extend('standstill', async () => 300_000)
  // Some files make a build of their own for their address. Asking for the address first keeps that time out of the
  // limit.
  .extend('steps', async ({ task, standstill, address: _ }, { onCleanup }) => {
    const steps = followSteps(task.context.giveUp, standstill)
    onCleanup(steps.end)
    return steps
  })
  .extend(
    'phone',
    async ({ browser, steps, world, address, serviceWorkers, isDrawn, isUnaware }, { onCleanup }) => {
      const phone = await newPhone({ browser, steps, world, address, serviceWorkers, isDrawn, isUnaware })
      // No request comes unless the journey sends it.
      await phone.request.post('/desk/autopilot', { data: { on: 'N' } })
      await phone.request.post('/desk/map', { data: { on: isDrawn ? 'Y' : 'N' } })
      onCleanup(() => inTime(closePhone(phone)))
      return phone
    },
  )
  /** A page on a second phone, on which nobody has signed in yet. */
  .extend('otherPage', async ({ browser, steps, world, address, serviceWorkers, isDrawn }, { onCleanup }) => {
    const phone = await newPhone({ browser, steps, world, address, serviceWorkers, isDrawn })
    onCleanup(() => inTime(closePhone(phone)))
    return phone.newPage()
  })
  .extend('desk', async ({ phone }) => deskOf(phone))
  // The desk has a window of its own. The browser would hardly draw the hidden one of two pages in the same window.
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
    // Faults are thrown, so that they are reported with this journey. What is printed may end up with another one.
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
