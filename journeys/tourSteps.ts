import { join } from 'node:path'
import axe from 'axe-core'
import type { BrowserContext, Locator, Page } from 'playwright'
import type { RouteName } from '#/core/navigation/RouteParams'
import { type Desk, expect, journey } from './journey'
import { button } from './steps'

/** The folder into which each stop puts its pictures, if any are wanted. */
const PICTURES = process.env.TOUR_PICTURES
if (PICTURES) journey.override('isDrawn', true)

const SMALL = { width: 360, height: 640 }
const USUAL = { width: 390, height: 844 }
const TURNED = { width: 844, height: 390 }

const LEVEL_AA = ['wcag2a', 'wcag2aa', 'wcag21a', 'wcag21aa', 'wcag22aa']

/** The rules that depend on the size of the screen. The others are checked in one size only. */
const ROOM = ['target-size', 'scrollable-region-focusable']

/**
 * The application takes its measures from the size in which it starts. So one tour starts in each size, and checks the
 * rules there. In the other size it only looks for what is too wide.
 */
const PHONES = {
  ltr: { words: 'left to right', own: USUAL, other: SMALL, rules: LEVEL_AA },
  rtl: { words: 'right to left', own: SMALL, other: USUAL, rules: ROOM },
}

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

/**
 * Runs in the page: finds texts and controls that the edge of the screen cuts off and that cannot be scrolled into
 * view.
 */
function findTooWide(width: number): string[] {
  const isCut = (element: Element) => {
    const { left, right } = element.getBoundingClientRect()
    const crosses = (edge: number) => left < edge - 1 && right > edge + 1
    return crosses(0) || crosses(width)
  }
  // A list that is itself too wide does not bring its ends into view.
  const scrollsSideways = (element: Element | null): boolean =>
    !!element &&
    ((getComputedStyle(element).overflowX === 'auto' && !isCut(element)) ||
      scrollsSideways(element.parentElement))
  const cut = [...document.body.querySelectorAll('[dir], [role=button], button, input, textarea')].filter(
    each =>
      isCut(each) &&
      each.checkVisibility({ visibilityProperty: true }) &&
      !each.closest('[aria-hidden=true], [inert], .maplibregl-map') &&
      !scrollsSideways(each),
  )
  const names = cut.map(each => each.ariaLabel ?? each.textContent ?? each.tagName)
  if (document.documentElement.scrollWidth > width) names.push('the page')
  return names.map(name => `wider than the screen: ${name}`)
}

/** Runs in the page: finds what breaks the rules. Frames are left out, since they hold pages of others. */
async function findBarriers(rules: string[]): Promise<string[]> {
  const { violations } = await (window as unknown as { axe: typeof axe }).axe.run({
    runOnly: rules,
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
/** The least number of looks at it, since a busy machine takes few in that time. */
const LOOKS = 4

/** Returns the faults that stay. A notice may come or go in the middle of a look. */
async function faultsOf(page: Page, width: number, rules?: string[]): Promise<string[]> {
  if (rules && !(await page.evaluate(() => 'axe' in window))) await page.evaluate(axe.source)
  const limit = Date.now() + SETTLING_TIME
  for (let looks = 1; ; looks++) {
    await page.evaluate(untilStill)
    const faults = [
      ...(await page.evaluate(findTooWide, width)),
      ...(rules ? await page.evaluate(findBarriers, rules) : []),
    ]
    if (faults.length === 0 || (looks >= LOOKS && Date.now() > limit)) return faults
  }
}

/** Milliseconds. Some screens never come to rest. */
const LOADING_TIME = 10_000

/** Milliseconds for which a screen has to stay as it is: the streets of a map come one after the other. */
const REST = 1000

/** Takes the picture once nothing loads any more and the map has been drawn, or after some time in any case. */
async function takePicture(page: Page, path: string): Promise<void> {
  const spinner = page.getByRole('progressbar').filter({ visible: true })
  const isLoaded = await expect(spinner)
    .toHaveCount(0, { timeout: LOADING_TIME })
    .then(
      () => true,
      () => false,
    )
  let picture = await page.screenshot({ path })
  if (!isLoaded) return
  let since = Date.now()
  for (const limit = since + LOADING_TIME; Date.now() < limit && Date.now() - since < REST; ) {
    const next = await page.screenshot({ path })
    if (!next.equals(picture)) since = Date.now()
    picture = next
  }
}

type Landmark = Locator | string | RegExp

type Road = (tools: {
  page: Page
  phone: BrowserContext
  desk: Desk
  /**
   * Waits for the landmark, which only the loaded screen of this route shows, and examines the screen in both sizes.
   * The part after a hyphen tells several states of one route apart. The tour fails if the application has not opened
   * every route.
   */
  see(stop: RouteName | `${RouteName}-${string}`, landmark: Landmark): Promise<void>
}) => Promise<void>

/** Two journeys along one road, one for each direction of writing. Each reports all its faults at its end. */
export function tour(title: string, road: Road): void {
  for (const [direction, { words, own, other, rules }] of Object.entries(PHONES))
    journey(`${title}, ${words}`, async ({ page, phone, desk, routes }) => {
      const faults: string[] = []
      const stops: string[] = []
      await page.setViewportSize(own)
      if (direction === 'rtl')
        await page.addInitScript(() => {
          if (window === top) localStorage.setItem('layout-force-rtl', 'on')
        })

      async function see(stop: string, landmark: Landmark): Promise<void> {
        const shown =
          typeof landmark === 'string' || landmark instanceof RegExp ? page.getByText(landmark) : landmark
        await expect(shown.filter({ visible: true }).first(), stop).toBeVisible()
        stops.push(stop)
        await expect(page.locator('html')).toHaveAttribute('dir', direction)
        // The tour goes on in the size in which it has started.
        for (const size of [other, own]) {
          await page.setViewportSize(size)
          for (const fault of await faultsOf(page, size.width, size === own ? rules : undefined))
            faults.push(`${stop} at ${size.width}: ${fault}`)
          if (PICTURES) await takePicture(page, join(PICTURES, `${direction}-${size.width}`, `${stop}.png`))
        }
        if (PICTURES && direction === 'ltr') {
          await page.setViewportSize(TURNED)
          await takePicture(page, join(PICTURES, 'turned', `${stop}.png`))
          await page.setViewportSize(own)
        }
      }

      await road({ page, phone, desk, see }).catch(error =>
        faults.push(`The road ends early: ${error.stack}`),
      )
      expect(faults).toEqual([])
      expect(stops.filter(stop => !routes.has(stop.replace(/-.*/, '')))).toEqual([])
    })
}

export async function press(page: Page, ...names: string[]): Promise<void> {
  for (const name of names) await button(page, name).click()
}

/** Goes back so many screens, and waits each time until the screen has gone. */
export async function goBack(page: Page, screens = 1): Promise<void> {
  for (let left = 0; left < screens; left++) {
    const back = button(page, 'Back').last()
    const arrow = await back.elementHandle()
    await back.click()
    await arrow?.waitForElementState('hidden')
  }
}
