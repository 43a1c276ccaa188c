import { chromium } from 'playwright'
import { FOR_SHORT_PAGES, findChromium } from '../scripts/chromium.mjs'
import { createCamera } from './camera'
import { isShown, journey } from './journey'

/** For each window Chromium loads pages for an address bar that nobody sees, at seconds of processor time. */
export const UNWANTED =
  'WebUIOmniboxPopup,WebUIOmniboxAimPopup,WebUIOmniboxFullPopup,PreloadTopChromeWebUI,InitialWebUI'

const DISABLE = '--disable-features='

/** Only the last list of disabled features counts, so a first start finds out what Playwright's own holds. */
async function launchWithWindows(args: string[]) {
  const executablePath = findChromium()
  const probe = await chromium.launchServer({ executablePath })
  const usual = probe.process().spawnargs.find(argument => argument.startsWith(DISABLE))
  await probe.close()
  return chromium.launch({
    executablePath,
    headless: !isShown,
    args: [...args, FOR_SHORT_PAGES, `${usual ? `${usual},` : DISABLE}${UNWANTED}`],
  })
}

/**
 * Gives the journeys of a file a browser that has a camera, shows notifications, and takes a finger away from the page
 * when it holds its gesture for its own.
 */
export function takeWholeBrowser(): void {
  // biome-ignore lint/correctness/noEmptyPattern: vitest reads from the pattern which fixtures are wanted
  journey.override('browser', { scope: 'worker' }, async ({}, { onCleanup }) => {
    const camera = await createCamera()
    const browser = await launchWithWindows(camera.args)
    onCleanup(async () => {
      await browser.close()
      await camera.remove()
    })
    return browser
  })
}
