/** @import { BrowserContext, Locator, Page } from 'playwright' */

/** What a watched page knows of the last tap; `pressedAt` is the time of the last that was taken. */
/** @typedef {Window & { lastTap?: 'refused' | 'taken', pressedAt?: number, touched?: EventTarget | null }} Watched */

/** Milliseconds from a touch to its click, and between two looks. */
const LONGEST_WAY = 1000
const PAUSE = 50
/** and for which the application refuses what the driver cannot have seen yet. */
const READING = 450
/** A driver gives up in the end. */
const MOST_TAPS = 50

/** Runs in the page, and follows what becomes of a tap: one that the application refuses never gets beyond the window. */
function watchTaps() {
  /** @type {Watched} */
  const page = window
  const begin = (/** @type {PointerEvent} */ { target }) =>
    Object.assign(page, { lastTap: undefined, touched: target })
  page.addEventListener('pointerdown', begin, true)
  page.addEventListener('click', () => (page.lastTap = 'refused'), true)
  page.document.addEventListener(
    'click',
    ({ timeStamp }) => Object.assign(page, { lastTap: 'taken', pressedAt: timeStamp }),
    true,
  )
}

/** @param {Page} page */
async function wasRefused(page) {
  const look = () =>
    page
      .evaluate(() => {
        const { lastTap, touched } = /** @type {Watched} */ (window)
        // What has gone at the touch gets no click.
        return lastTap ?? (touched instanceof Node && !touched.isConnected ? 'taken' : undefined)
      })
      // The page may be on its way to another.
      .catch(() => 'taken')
  // Not every touch becomes a click, and on a busy machine one that does takes its time.
  for (let time = 0; time < LONGEST_WAY; time += PAUSE) {
    const outcome = await look()
    if (outcome) return outcome === 'refused'
    await new Promise(done => setTimeout(done, PAUSE))
  }
  // A browser makes no click of a tap by which a finger only stops what an earlier swipe has set in motion.
  return page.evaluate(() => {
    const { touched } = /** @type {Watched} */ (window)
    return touched instanceof Element && !!touched.closest('[role=button], button')
  })
}

/** @type {WeakSet<BrowserContext>} */
const phones = new WeakSet()

/** @param {Page} page */
function teachToTap(page) {
  /** @type {Locator & { isTaught?: boolean }} */
  const locators = Object.getPrototypeOf(page.locator('body'))
  if (locators.isTaught) return
  locators.isTaught = true
  const { click } = locators
  /** @this {Locator} */
  locators.click = async function (options) {
    if (!phones.has(this.page().context())) return click.call(this, options)
    await this.tap(options)
    for (let taps = 1; !options?.trial && (await wasRefused(this.page())); taps++) {
      if (taps === MOST_TAPS) throw new Error(`${this} takes no tap`)
      await new Promise(done => setTimeout(done, READING))
      await this.tap(options)
    }
  }
}

/**
 * A driver has no mouse: on his phone each `click` is a tap. Where that came before he can have seen what he presses, he
 * presses again.
 * @param {BrowserContext} phone one that has opened no page yet
 */
export async function giveFinger(phone) {
  phones.add(phone)
  phone.on('page', teachToTap)
  await phone.addInitScript(watchTaps)
}
