import { randomUUID } from 'node:crypto'
import { type BrowserContext, chromium, type Page } from 'playwright'
import { test as base, inject } from 'vitest'
import type { LogEntry } from '../backend/WorldLog'
import { findChromium } from '../scripts/chromium.mjs'

const address = inject('address')

/** What goes wrong in the page without stopping the journey. */
function followFaults(page: Page): string[] {
  const faults: string[] = []
  page.on('pageerror', error => faults.push(String(error)))
  page.on('console', message => {
    // Refusals belong to some journeys; what is missing is caught below.
    if (message.type() === 'error' && !message.text().startsWith('Failed to load resource'))
      faults.push(message.text())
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

/** The outside world, as the desk page works it. */
const deskOf = ({ request }: BrowserContext) => ({
  async do(action: string, fields: Record<string, string> = {}): Promise<unknown> {
    const response = await request.post(`/desk/${action}`, { data: fields })
    if (!response.ok()) throw new Error(await response.text())
    return response.json()
  },
  async log(): Promise<LogEntry[]> {
    return (await request.get('/desk/log')).json()
  },
})

/** A test in which a driver walks through the built application, with a phone and a platform of his own. */
export const journey = base
  // biome-ignore lint/correctness/noEmptyPattern: vitest reads from the pattern which fixtures are wanted
  .extend('browser', { scope: 'worker' }, async ({}, { onCleanup }) => {
    const browser = await chromium.launch({ executablePath: findChromium() })
    onCleanup(() => browser.close())
    return browser
  })
  .extend('phone', async ({ browser }, { onCleanup }) => {
    const phone = await browser.newContext({
      baseURL: address,
      viewport: { width: 390, height: 844 },
      hasTouch: true,
      isMobile: true,
    })
    await phone.addCookies([{ name: 'world', value: randomUUID(), url: address }])
    onCleanup(() => phone.close())
    return phone
  })
  .extend('desk', async ({ phone }) => deskOf(phone))
  .extend('page', async ({ phone }, { onCleanup }) => {
    const page = await phone.newPage()
    const faults = followFaults(page)
    onCleanup(() => {
      if (faults.length > 0) throw new Error(`Faults in the page:\n${faults.join('\n')}`)
    })
    return page
  })
