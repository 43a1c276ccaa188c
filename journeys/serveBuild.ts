import { chromium } from 'playwright'
import type { TestProject } from 'vitest/node'
import { findChromium, findQuickChromium } from '../scripts/chromium.mjs'
import { createCamera } from './camera'
import { offerFullEdition } from './serveFullEdition'
import { startServer } from './startServer'

declare module 'vitest' {
  interface ProvidedContext {
    /** Where the built application answers. */
    address: string
    /** Tells where the full edition answers, once it has been built. */
    fullEdition: string
    /** Where the browser for nearly all journeys answers. */
    browser: string
    /** Where one answers that has a camera and notifications too. */
    wholeBrowser: string
  }
}

/** For each window Chromium loads pages for an address bar that nobody sees, at seconds of processor time. */
export const UNWANTED =
  'WebUIOmniboxPopup,WebUIOmniboxAimPopup,WebUIOmniboxFullPopup,PreloadTopChromeWebUI,InitialWebUI'

const DISABLE = '--disable-features='

/** Only the last list of disabled features counts, so a first start finds out what Playwright's own holds. */
async function launchWholeBrowser(args: string[]) {
  const executablePath = findChromium()
  const probe = await chromium.launchServer({ executablePath })
  const usual = probe.process().spawnargs.find(argument => argument.startsWith(DISABLE))
  await probe.close()
  return chromium.launchServer({
    executablePath,
    args: [...args, `${usual ? `${usual},` : DISABLE}${UNWANTED}`],
  })
}

/** Serves the build with its local back end, and the browsers, for as long as the journeys run. */
export default async function serveBuild(project: TestProject) {
  const { address, stop } = await startServer()
  project.provide('address', address)
  const fullEdition = await offerFullEdition()
  project.provide('fullEdition', fullEdition.office)
  const camera = await createCamera()
  const [browser, wholeBrowser] = await Promise.all([
    chromium.launchServer({ executablePath: findQuickChromium() }),
    launchWholeBrowser(camera.args),
  ])
  project.provide('browser', browser.wsEndpoint())
  project.provide('wholeBrowser', wholeBrowser.wsEndpoint())
  return async () => {
    await Promise.all([browser.close(), wholeBrowser.close(), fullEdition.end()])
    await camera.remove()
    stop()
  }
}
