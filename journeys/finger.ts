import type { BrowserContext, Locator, Page } from 'playwright'

type Watched = Window & { lastTap?: 'refused' | 'taken' }

/** Follows what becomes of a tap: one that the application refuses never gets beyond the window. */
function watchTaps(): void {
  const page: Watched = window
  window.addEventListener('pointerdown', () => delete page.lastTap, true)
  window.addEventListener('click', () => (page.lastTap = 'refused'), true)
  document.addEventListener('click', () => (page.lastTap = 'taken'), true)
}

const wasRefused = (page: Page): Promise<boolean> =>
  page.evaluate(async () => {
    const page: Watched = window
    // Not every touch becomes a click, and one that does takes a moment.
    if (page.lastTap !== 'taken') await new Promise(done => setTimeout(done, 50))
    return page.lastTap === 'refused'
  })

const phones = new WeakSet<BrowserContext>()

function teachToTap(page: Page): void {
  const locators: Locator & { isTaught?: boolean } = Object.getPrototypeOf(page.locator('body'))
  if (locators.isTaught) return
  locators.isTaught = true
  const { click } = locators
  locators.click = async function (this: Locator, options) {
    if (!phones.has(this.page().context())) return click.call(this, options)
    do await this.tap(options)
    while (!options?.trial && (await wasRefused(this.page()).catch(() => false)))
  }
}

/**
 * A driver has no mouse: on his phone each `click` of a journey is a tap. Where that came before he can have seen what he
 * presses, he presses again.
 */
export async function useFinger(phone: BrowserContext): Promise<void> {
  phones.add(phone)
  phone.on('page', teachToTap)
  await phone.addInitScript(watchTaps)
}

type Point = { x: number; y: number }

/** Lays the first finger on each of these points in turn, and lifts it at the last; the others rest where they are. */
export async function drag(page: Page, way: Point[], ...resting: Point[]): Promise<void> {
  const screen = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...points: Point[]) =>
    screen.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: points.map((point, id) => ({ ...point, id })),
    })
  const [start, ...rest] = way
  if (resting.length > 0) await touch('touchStart', ...resting)
  await touch('touchStart', ...resting, start as Point)
  for (const point of rest) await touch('touchMove', ...resting, point)
  await touch('touchEnd')
  await screen.detach()
}
