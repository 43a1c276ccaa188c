import { chromium } from 'playwright'
import { FOR_SHORT_PAGES, findChromium } from '../scripts/chromium.mjs'
import { createCamera } from './camera'
import { isShown, journey } from './journey'

/**
 * Features of Chromium that load pages for an address bar nobody sees. They cost seconds of processor time a window.
 */
export const UNWANTED =
  'WebUIOmniboxPopup,WebUIOmniboxAimPopup,WebUIOmniboxFullPopup,PreloadTopChromeWebUI,InitialWebUI'

/**
 * Keeps the frames of other sites in the page's own process. In one of its own, Chromium 150 puts the click of a tap beside
 * the place that was tapped.
 */
const ONE_PROCESS = '--disable-site-isolation-trials'

const DISABLE = '--disable-features='

/**
 * Chromium obeys only the last list of disabled features. So a first start finds out what Playwright's own list holds.
 */
async function launchWithWindows(args: string[], isAudible: boolean) {
  const executablePath = findChromium()
  const probe = await chromium.launchServer({ executablePath })
  const usual = probe.process().spawnargs.find(argument => argument.startsWith(DISABLE))
  await probe.close()
  return chromium.launch({
    executablePath,
    headless: !isShown,
    ignoreDefaultArgs: isAudible ? ['--mute-audio'] : [],
    args: [...args, FOR_SHORT_PAGES, ONE_PROCESS, `${usual ? `${usual},` : DISABLE}${UNWANTED}`],
  })
}

/**
 * Gives the journeys of a file a browser that has a camera, shows notifications, and handles touch gestures of its own,
 * such as a scroll, in place of the page. With `hears`, what a tab of this title sends to the loudspeaker can be recorded.
 */
export function takeWholeBrowser({ hears }: { hears?: string } = {}): void {
  // biome-ignore lint/correctness/noEmptyPattern: vitest reads from the pattern which fixtures are wanted
  journey.override('browser', { scope: 'worker' }, async ({}, { onCleanup }) => {
    const camera = await createCamera()
    const browser = await launchWithWindows(
      [...camera.args, ...(hears ? [`--auto-select-tab-capture-source-by-title=${hears}`] : [])],
      !!hears,
    )
    onCleanup(async () => {
      await browser.close()
      await camera.remove()
    })
    return browser
  })
}
