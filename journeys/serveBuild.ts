import { chromium } from 'playwright'
import type { TestProject } from 'vitest/node'
import { findChromium } from '../scripts/chromium.mjs'
import { startServer } from './startServer'

declare module 'vitest' {
  interface ProvidedContext {
    /** Where the built application answers. */
    address: string
    /** Where the one browser for all journeys answers. */
    browser: string
  }
}

/** Serves the build with its local back end, and a browser, for as long as the journeys run. */
export default async function serveBuild(project: TestProject) {
  const { address, stop } = await startServer()
  project.provide('address', address)
  const browser = await chromium.launchServer({ executablePath: findChromium() })
  project.provide('browser', browser.wsEndpoint())
  return async () => {
    await browser.close()
    stop()
  }
}
