/** @import { BrowserContext, Locator, Page } from 'playwright' */

/**
 * What a page records of the last tap. `pressedAt` is the time of the last tap that the application has accepted. `aimed` is
 * the element that the next touch is meant for, if the journey says so. A touch has `missed` it if something else has come
 * to lie there meanwhile.
 *
 * @typedef {Window & {
 *   lastTap?: 'refused' | 'taken', pressedAt?: number, touched?: EventTarget | null, aimed?: Element, missed?: boolean,
 *   isHit?(element: Element, touched: Element | null): boolean
 * }} Watched
 */

/** Milliseconds to wait for the click of a touch, and between two looks for it. */
const LONGEST_WAY = 1000
const PAUSE = 50
/**
 * Milliseconds until an ignored tap is repeated. The application ignores taps on something that has only just appeared.
 */
const READING = 450
/** After so many taps on the same thing the test fails. */
const MOST_TAPS = 50

/**
 * Runs in the page: records whether the application accepts a tap. If it ignores the tap, the click stops at the window
 * and never reaches the document.
 */
export function watchTaps() {
  /** @type {Watched} */
  const page = window
  const isHit = (/** @type {Element} */ element, /** @type {Element | null} */ touched) =>
    element.contains(touched) || !!touched?.closest('label')?.contains(element)
  page.isHit = isHit
  const begin = (/** @type {PointerEvent} */ { target }) => {
    const missed = !!page.aimed?.isConnected && !isHit(page.aimed, /** @type {Element} */ (target))
    Object.assign(page, { lastTap: undefined, touched: target, missed, aimed: undefined })
  }
  page.addEventListener('pointerdown', begin, true)
  page.addEventListener('click', () => (page.lastTap = 'refused'), true)
  page.document.addEventListener(
    'click',
    ({ timeStamp }) => Object.assign(page, { lastTap: 'taken', pressedAt: timeStamp }),
    true,
  )
}

/** @param {Pick<Page, 'evaluate'>} page */
async function wasRefused(page) {
  const look = () =>
    page
      .evaluate(() => {
        const { lastTap, touched, missed } = /** @type {Watched} */ (window)
        if (missed) return 'refused'
        // If the touch has already removed the element, no click follows.
        return lastTap ?? (touched instanceof Node && !touched.isConnected ? 'taken' : undefined)
      })
      // The page may just be loading another one.
      .catch(() => 'taken')
  // Not every touch is followed by a click, and on a busy machine the click may come late.
  for (let time = 0; time < LONGEST_WAY; time += PAUSE) {
    const outcome = await look()
    if (outcome) return outcome === 'refused'
    await new Promise(done => setTimeout(done, PAUSE))
  }
  // There was no click. If a list was still moving from an earlier swipe, the tap has only stopped it, and the button
  // must be tapped again.
  return page.evaluate(() => {
    const { touched } = /** @type {Watched} */ (window)
    return touched instanceof Element && !!touched.closest('[role=button], button')
  })
}

/**
 * Taps, and repeats that as long as the application ignores it because the driver cannot have seen yet what he presses.
 * @param {Pick<Page, 'evaluate'>} page
 * @param {object} button whose text names it
 * @param {() => Promise<unknown>} tap
 */
export async function tapUntilTaken(page, button, tap) {
  await tap()
  for (let taps = 1; await wasRefused(page); taps++) {
    if (taps === MOST_TAPS) throw new Error(`${button} takes no tap`)
    await new Promise(done => setTimeout(done, READING))
    await tap()
  }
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
    if (options?.trial) return this.tap(options)
    // A message may move to the place just as the finger comes down. The element may still have to appear.
    const aim = () => this.evaluateAll(([aimed]) => void Object.assign(window, { aimed })).catch(() => {})
    return tapUntilTaken(this.page(), this, () => aim().then(() => this.tap(options)))
  }
}

/**
 * Makes each `click` on this phone a tap, because a driver has no mouse.
 * @param {BrowserContext} phone one that has opened no page yet
 */
export async function giveFinger(phone) {
  phones.add(phone)
  phone.on('page', teachToTap)
  await phone.addInitScript(watchTaps)
}
