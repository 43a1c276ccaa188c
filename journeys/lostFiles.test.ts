import type { Page } from 'playwright'
import sharp from 'sharp'
import { expect, journey } from './journey'
import { button, locationNotice } from './steps'
import { startWork } from './taxiSteps'
import { offlineButton } from './workSteps'

journey.override('isDrawn', true)

/** Milliseconds from a file's first request in which the network loses it. */
const TUNNEL = 5000

/** Pictures, fonts, sounds, styles, workers and scripts. The database tells of its losses by itself. */
const FILES = /\/(assets|DriverImages|sounds)\/(?!databaseWorker|sqlite3)/

/**
 * Has the network lose each file that the page asks for after its first scripts. It needs those to run at all. Gives the
 * times of the first requests, by the files' addresses.
 */
async function loseFiles(page: Page): Promise<ReadonlyMap<string, number>> {
  const first = await page
    .locator('script[src], link[rel=modulepreload]')
    .evaluateAll(links =>
      links.map(link => (link as HTMLScriptElement).src || (link as HTMLLinkElement).href),
    )
  const lost = new Map<string, number>()
  await page.route(FILES, route => {
    const address = route.request().url()
    const since = lost.get(address) ?? Date.now()
    if (first.includes(address) || Date.now() - since > TUNNEL) return route.fallback()
    lost.set(address, since)
    return route.abort('internetdisconnected')
  })
  return lost
}

type Area = { x: number; y: number; width: number; height: number }

/** Whether this part of the screen has a single colour. */
async function isBlank(page: Page, clip: Area): Promise<boolean> {
  const { channels } = await sharp(await page.screenshot({ clip })).stats()
  return channels.every(({ stdev }) => stdev < 3)
}

/** The middle of a round button, where its icon is. */
async function iconOf(page: Page, name: string): Promise<Area> {
  const { x, y, width, height } = (await button(page, name).boundingBox()) as Area
  return { x: x + width / 2 - 12, y: y + height / 2 - 12, width: 24, height: 24 }
}

journey('a start whose first script was lost goes on by itself', async ({ page }) => {
  let losses = 0
  await page.route(/\/assets\/index-/, route => (++losses > 2 ? route.fallback() : route.abort()))
  await page.goto('/')
  await expect(locationNotice(page)).toBeVisible()
  expect(losses).toBeGreaterThan(2)
})

journey(
  'a first script that never comes whole is asked for without a new start each time',
  async ({ phone }) => {
    // Not the journey's own page, in which each error counts as a fault.
    const page = await phone.newPage()
    let starts = 0
    let requests = 0
    page.on('domcontentloaded', () => starts++)
    await page.route(/\/assets\/index-/, route => {
      requests++
      return route.fulfill({ contentType: 'text/plain', body: 'Try later' })
    })
    await page.goto('/')
    await expect.poll(() => requests).toBeGreaterThan(3)
    expect(starts).toBe(1)
  },
)

journey('a home each of whose files was lost at first is whole soon after', async ({ page, desk }) => {
  await startWork(page, desk)
  const lost = await loseFiles(page)
  await page.reload()
  await expect(offlineButton(page)).toBeVisible()
  await expect.poll(() => isBlank(page, { x: 80, y: 120, width: 80, height: 200 }), 'the map').toBe(false)
  for (const name of ['Menu', 'Offline', 'Layers', 'Street Pickup'])
    await expect.poll(async () => isBlank(page, await iconOf(page, name)), name).toBe(false)
  const fonts = () =>
    page.evaluate(() => [...document.fonts].map(({ status, unicodeRange }) => [status, unicodeRange]))
  await expect.poll(fonts).toContainEqual(['loaded', expect.stringMatching(/^U\+0-FF/i)])
  for (const kind of ['maplibre-gl-worker', 'ic_Layers.png', '.woff2', '.css'])
    expect([...lost.keys()]).toContainEqual(expect.stringContaining(kind))
})
