// Measures how often the map of a running trip is drawn, which uses up the phone's battery: while the car stands, and
// while it drives.

/** @import { BrowserContext, Page } from 'playwright' */

/** Milliseconds for which each state is measured. */
const SPAN = 10_000
/** Milliseconds until the map has come to rest, or follows the car. */
const SETTLING = 5000
/** How often a second the map may be drawn. */
const MOST = { standing: 1, driven: 12 }

/** Runs in the page: counts the frames that are asked for, and those in which a map is drawn. */
function countFrames() {
  const counts = { frames: 0, drawings: 0 }
  Object.assign(window, { counts })
  const ask = window.requestAnimationFrame.bind(window)
  window.requestAnimationFrame = callback => {
    counts.frames++
    return ask(callback)
  }
  let isDrawing = false
  const { drawElements } = WebGL2RenderingContext.prototype
  WebGL2RenderingContext.prototype.drawElements = function (...call) {
    if (!isDrawing) counts.drawings++
    isDrawing = true
    queueMicrotask(() => {
      isDrawing = false
    })
    drawElements.apply(this, call)
  }
}

/**
 * @param {BrowserContext} phone one that has opened no page yet
 * @param {string} application
 * @param {boolean} isShort
 * @param {(page: Page) => Promise<void>} startWork
 */
export async function measureBattery(phone, application, isShort, startWork) {
  await phone.addInitScript(countFrames)
  /** @param {string} action @param {object} [data] */
  const desk = (action, data) => phone.request.post(`${application}desk/${action}`, { data })
  await desk('map', { on: 'Y' })
  const page = await phone.newPage()
  await startWork(page)
  await desk('request', { pickup: 'Town Hall' })
  for (const name of ['ACCEPT', 'ARRIVED', 'PICK UP'])
    await page.getByRole('button', { name, exact: true }).click()
  await page.getByRole('button', { name: 'COMPLETE' }).waitFor()

  const read = () => page.evaluate(() => ({ .../** @type {any} */ (window).counts }))
  const span = isShort ? SPAN / 5 : SPAN
  /** @param {keyof typeof MOST} state */
  async function measure(state) {
    await page.waitForTimeout(SETTLING)
    const before = await read()
    await page.waitForTimeout(span)
    const after = await read()
    /** @param {'frames' | 'drawings'} what */
    const rate = what => (((after[what] - before[what]) * 1000) / span).toFixed(1)
    console.log(
      `  ${state}: the map is drawn ${rate('drawings')} times a second (at most ${MOST[state]}), ${rate('frames')} frames are asked for`,
    )
  }
  console.log('A running trip, with the drawn map:')
  await measure('standing')
  await desk('drive', { to: 'Central Station', speed: 50 })
  await measure('driven')
}
