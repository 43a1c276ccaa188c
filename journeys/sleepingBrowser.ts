import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtemp, rm } from 'node:fs/promises'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { chromium, type Page } from 'playwright'
import { WebSocket, WebSocketServer } from 'ws'
import { FOR_SHORT_PAGES, findChromium } from '../scripts/chromium.mjs'
import { expect, isShown, journey } from './journey'
import { UNWANTED } from './wholeBrowser'

const ARGUMENTS = [
  ...(isShown ? [] : ['--headless']),
  '--no-sandbox',
  '--no-first-run',
  '--mute-audio',
  '--disable-dev-shm-usage',
  '--disable-background-networking',
  '--disable-component-update',
  '--enable-unsafe-swiftshader',
  '--password-store=basic',
  '--remote-debugging-port=0',
  '--no-startup-window',
  // Playwright gives this to all other browsers. Chromium 150 crashes if it keeps a page whose worker is just starting.
  '--disable-back-forward-cache',
  FOR_SHORT_PAGES,
  `--disable-features=${UNWANTED}`,
]

/**
 * A browser whose pages can really be hidden and frozen. Playwright prevents both, since it tells each page that it has
 * the focus. So it reaches this browser through a relay that turns this one command into its opposite.
 */
async function launchSleepingBrowser() {
  const profile = await mkdtemp(join(tmpdir(), 'profile-'))
  const program = spawn(findChromium() ?? 'chromium', [...ARGUMENTS, `--user-data-dir=${profile}`], {
    stdio: ['ignore', 'ignore', 'pipe'],
  })
  const hasEnded = once(program, 'exit')
  let output = ''
  const address = await new Promise<string>((resolve, reject) => {
    hasEnded.then(() => reject(new Error(`The browser did not start:\n${output}`)))
    program.stderr.on('data', text => {
      output += text
      const [, found] = /(ws:\S+)\n/.exec(output) ?? []
      if (found) resolve(found)
    })
  })

  const toBrowser = new WebSocket(address)
  const relay = new WebSocketServer({ host: '127.0.0.1', port: 0 })
  await Promise.all([once(toBrowser, 'open'), once(relay, 'listening')])
  relay.on('connection', toPlaywright => {
    toBrowser.on('message', text => toPlaywright.send(String(text)))
    toPlaywright.on('message', text => {
      const command = JSON.parse(String(text))
      if (command.method === 'Emulation.setFocusEmulationEnabled') command.params.enabled = false
      toBrowser.send(JSON.stringify(command))
    })
  })

  const browser = await chromium.connectOverCDP(`ws://127.0.0.1:${(relay.address() as AddressInfo).port}`)
  return {
    browser,
    async close(): Promise<void> {
      await browser.close()
      relay.close()
      toBrowser.terminate()
      program.kill()
      await hasEnded
      await rm(profile, { recursive: true, force: true, maxRetries: 20 })
    },
  }
}

/** Gives the journeys of a file such a browser. */
export function takeSleepingBrowser(): void {
  // biome-ignore lint/correctness/noEmptyPattern: vitest reads from the pattern which fixtures are wanted
  journey.override('browser', { scope: 'worker' }, async ({}, { onCleanup }) => {
    const { browser, close } = await launchSleepingBrowser()
    onCleanup(close)
    return browser
  })
}

/** Opens another page over this one. The function that this gives closes it again. */
export async function cover(page: Page): Promise<() => Promise<void>> {
  const other = await page.context().newPage()
  await other.bringToFront()
  await expect.poll(() => page.evaluate(() => document.hidden)).toBe(true)
  return async () => {
    await page.bringToFront()
    await other.close()
  }
}

/** Hides and freezes the page, as on a phone in a pocket. The function that this gives wakes it. */
export async function fallAsleep(page: Page): Promise<() => Promise<void>> {
  const browser = await page.context().newCDPSession(page)
  const comeBack = await cover(page)
  await browser.send('Page.setWebLifecycleState', { state: 'frozen' })
  return async () => {
    await browser.send('Page.setWebLifecycleState', { state: 'active' })
    await browser.detach()
    await comeBack()
  }
}
