/** @import { BrowserContext, Locator, Page } from 'playwright' */

/** What a watched page knows of the last tap; `pressedAt` is the time of the last that was taken. */
/** @typedef {Window & { lastTap?: 'refused' | 'taken', pressedAt?: number }} Watched */

/** Runs in the page, and follows what becomes of a tap: one that the application refuses never gets beyond the window. */
function watchTaps() {
  /** @type {Watched} */
  const page = window
  page.addEventListener('pointerdown', () => delete page.lastTap, true)
  page.addEventListener('click', () => (page.lastTap = 'refused'), true)
  page.document.addEventListener(
    'click',
    ({ timeStamp }) => Object.assign(page, { lastTap: 'taken', pressedAt: timeStamp }),
    true,
  )
}

/** @param {Page} page */
async function wasRefused(page) {
  // It may be on its way to another.
  const look = () => page.evaluate(() => /** @type {Watched} */ (window).lastTap).catch(() => 'taken')
  const first = await look()
  if (first) return first === 'refused'
  // Not every touch becomes a click, and one that does takes a moment.
  await new Promise(done => setTimeout(done, 50))
  return (await look()) === 'refused'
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
    do await this.tap(options)
    while (!options?.trial && (await wasRefused(this.page())))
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
