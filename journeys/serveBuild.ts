import { chromium } from 'playwright'
import type { TestProject } from 'vitest/node'
import { findChromium } from '../scripts/chromium.mjs'
import { createCamera } from './camera'
import { startServer } from './startServer'

declare module 'vitest' {
  interface ProvidedContext {
    /** Where the built application answers. */
    address: string
    /** Where the one browser for all journeys answers. */
    browser: string
  }
}

/** For each window Chromium loads pages for an address bar that nobody sees, at seconds of processor time. */
export const UNWANTED =
  'WebUIOmniboxPopup,WebUIOmniboxAimPopup,WebUIOmniboxFullPopup,PreloadTopChromeWebUI,InitialWebUI'

const DISABLE = '--disable-features='

/** Only the last list of disabled features counts, so a first start finds out what Playwright's own holds. */
async function launchBrowser(args: string[]) {
  const executablePath = findChromium()
  const probe = await chromium.launchServer({ executablePath })
  const usual = probe.process().spawnargs.find(argument => argument.startsWith(DISABLE))
  await probe.close()
  return chromium.launchServer({
    executablePath,
    args: [...args, `${usual ? `${usual},` : DISABLE}${UNWANTED}`],
  })
}

/** Serves the build with its local back end, and a browser, for as long as the journeys run. */
export default async function serveBuild(project: TestProject) {
  const { address, stop } = await startServer()
  project.provide('address', address)
  const camera = await createCamera()
  const browser = await launchBrowser(camera.args)
  project.provide('browser', browser.wsEndpoint())
  return async () => {
    await browser.close()
    await camera.remove()
    stop()
  }
}
