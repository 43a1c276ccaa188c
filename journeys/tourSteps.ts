import { join } from 'node:path'
import axe from 'axe-core'
import type { BrowserContext, Locator, Page } from 'playwright'
import { type Desk, expect, journey } from './journey'
import { button } from './steps'

/** The folder into which each stop puts its pictures, if any are wanted. */
const PICTURES = process.env.TOUR_PICTURES

/** The journeys' own size comes last, so that the road goes on in it. */
const SIZES = [
  { width: 360, height: 640 },
  { width: 390, height: 844 },
]

/** Milliseconds. A road has many stops, and a busy machine is no fault. */
const ROAD_TIME = 900_000

const LEVEL_AA = ['wcag2a', 'wcag2aa', 'wcag21a', 'wcag21aa', 'wcag22aa']

/** Runs in the page: waits until nothing has moved or faded from one frame to the next, pictures and spinners apart. */
async function untilStill(): Promise<void> {
  const poses = () =>
    [...document.querySelectorAll<HTMLElement>('[style]:has([dir]), [dir]')]
      .map(each => {
        const { x, y } = each.getBoundingClientRect()
        return [Math.round(x), Math.round(y), each.style.opacity]
      })
      .join()
  await document.fonts.ready
  let stillFrames = 0
  for (let last = ''; stillFrames < 2; ) {
    await new Promise(requestAnimationFrame)
    const now = poses()
    stillFrames = now === last ? stillFrames + 1 : 0
    last = now
  }
}

/** Runs in the page: texts and controls that the screen's edge cuts, unless they can be scrolled into view. */
function findTooWide(width: number): string[] {
  const scrollsSideways = (element: Element | null): boolean =>
    !!element && (getComputedStyle(element).overflowX === 'auto' || scrollsSideways(element.parentElement))
  const cut = [...document.body.querySelectorAll('[dir], [role=button], button, input, textarea')].filter(
    each => {
      const { left, right } = each.getBoundingClientRect()
      const crosses = (edge: number) => left < edge - 1 && right > edge + 1
      return (
        (crosses(0) || crosses(width)) &&
        each.checkVisibility({ visibilityProperty: true }) &&
        !each.closest('[aria-hidden=true], [inert], .maplibregl-map') &&
        !scrollsSideways(each)
      )
    },
  )
  const names = cut.map(each => each.ariaLabel ?? each.textContent ?? each.tagName)
  if (document.documentElement.scrollWidth > width) names.push('the page')
  return names.map(name => `wider than the screen: ${name}`)
}

/** Runs in the page. Frames hold other people's pages. */
async function findBarriers(tags: string[]): Promise<string[]> {
  const { violations } = await (window as unknown as { axe: typeof axe }).axe.run({
    runOnly: tags,
    resultTypes: ['violations'],
    iframes: false,
    preload: false,
    selectors: false,
    elementRef: true,
  })
  return violations.flatMap(({ id, nodes }) =>
    nodes.map(({ element, any, all, none }) => {
      const name = (element?.ariaLabel || element?.textContent || element?.outerHTML)?.slice(0, 80)
      return `${id}: "${name}": ${[...any, ...all, ...none][0]?.message}`
    }),
  )
}

/** Milliseconds in which a screen must have come to rest in its new size. */
const SETTLING_TIME = 30_000

/** A notice may come or fade in the middle of a look, so a fault is only what stays. */
async function faultsOf(page: Page, width: number): Promise<string[]> {
  if (!(await page.evaluate(() => 'axe' in window))) await page.evaluate(axe.source)
  for (const limit = Date.now() + SETTLING_TIME; ; ) {
    await page.evaluate(untilStill)
    const faults = [
      ...(await page.evaluate(findTooWide, width)),
      ...(await page.evaluate(findBarriers, LEVEL_AA)),
    ]
    if (faults.length === 0 || Date.now() > limit) return faults
  }
}

type Road = (tools: {
  page: Page
  phone: BrowserContext
  desk: Desk
  /** Waits for what only the loaded screen shows, a text or any element, and examines the screen in both sizes. */
  see(name: string, landmark: Locator | string | RegExp): Promise<void>
}) => Promise<void>

/** Two journeys along one road, one in each direction of writing. Each names all that it found at its end. */
export function tour(title: string, road: Road): void {
  for (const [direction, words] of Object.entries({ ltr: 'left to right', rtl: 'right to left' }))
    journey(
      `${title}, ${words}`,
      async ({ page, phone, desk }) => {
        const faults: string[] = []
        if (direction === 'rtl')
          await page.addInitScript(() => {
            if (window === top) localStorage.setItem('layout-force-rtl', 'on')
          })
        // The town is costly to draw, and only the README's pictures need it.
        if (process.env.TOUR_MAP) await desk.do('map', { on: 'Y' })
        await road({
          page,
          phone,
          desk,
          async see(name, landmark) {
            const shown =
              typeof landmark === 'string' || landmark instanceof RegExp ? page.getByText(landmark) : landmark
            await expect(shown.filter({ visible: true }).first(), name).toBeVisible()
            await expect(page.locator('html')).toHaveAttribute('dir', direction)
            for (const size of SIZES) {
              await page.setViewportSize(size)
              for (const fault of await faultsOf(page, size.width))
                faults.push(`${name} at ${size.width}: ${fault}`)
              if (PICTURES)
                await page.screenshot({ path: join(PICTURES, `${direction}-${size.width}`, `${name}.png`) })
            }
          },
        }).catch(error => faults.push(`The road ends early: ${error.stack}`))
        expect(faults).toEqual([])
      },
      ROAD_TIME,
    )
}

export async function press(page: Page, ...names: string[]): Promise<void> {
  for (const name of names) await button(page, name).click()
}

/** Leaves so many screens, and waits each time until the screen has gone. */
export async function goBack(page: Page, screens = 1): Promise<void> {
  for (let left = 0; left < screens; left++) {
    const arrow = await button(page, 'Back').last().elementHandle()
    await arrow?.click()
    await arrow?.waitForElementState('hidden')
  }
}
