import type { Page } from 'playwright'
import { openFromMenu } from '../accountSteps'
import { expect } from '../journey'
import { button } from '../steps'
import { titles } from './createView'

/** Has the page count its running timers. Call this before the page is opened. */
export const countTimers = (page: Page) =>
  page.addInitScript(() => {
    const { setTimeout, clearTimeout, setInterval, clearInterval } = window
    const live = { timeouts: new Set<number>(), intervals: new Set<number>() }
    Object.assign(window, {
      liveTimers: () => ({ timeouts: live.timeouts.size, intervals: live.intervals.size }),
      setTimeout(then: (...values: unknown[]) => void, delay?: number, ...values: unknown[]) {
        const timer = setTimeout(() => {
          live.timeouts.delete(timer)
          then(...values)
        }, delay)
        live.timeouts.add(timer)
        return timer
      },
      setInterval(then: () => void, delay?: number, ...values: unknown[]) {
        const timer = setInterval(then, delay, ...values)
        live.intervals.add(timer)
        return timer
      },
    })
    // Timeouts and intervals share their numbers, and both functions clear either kind.
    const clear = (end: (timer?: number) => void) => (timer?: number) => {
      live.timeouts.delete(Number(timer))
      live.intervals.delete(Number(timer))
      end(timer)
    }
    Object.assign(window, { clearTimeout: clear(clearTimeout), clearInterval: clear(clearInterval) })
  })

export type Footprint = Record<'megabytes' | 'listeners' | 'nodes' | 'intervals' | 'timeouts', number>

/** Notices that the driver has not read yet rightly stay in the page, so their nodes do not count. */
const countNodesOfNotices = (page: Page) =>
  page.getByRole('region', { name: 'Notifications' }).evaluateAll(regions => {
    let count = 0
    for (const region of regions) {
      const nodes = document.createNodeIterator(region)
      while (nodes.nextNode()) count++
    }
    return count
  })

async function measure(page: Page): Promise<Footprint> {
  const browser = await page.context().newCDPSession(page)
  await browser.send('HeapProfiler.collectGarbage')
  const { usedSize } = await browser.send('Runtime.getHeapUsage')
  const { nodes, jsEventListeners: listeners } = await browser.send('Memory.getDOMCounters')
  await browser.detach()
  const timers = await page.evaluate(() => (window as unknown as { liveTimers(): object }).liveTimers())
  const others = nodes - (await countNodesOfNotices(page))
  return { megabytes: usedSize / 2 ** 20, nodes: others, listeners, ...timers } as Footprint
}

/** What must have stopped changing before a measurement counts. Some timeouts always run, so they are left out. */
const countsOf = ({ nodes, listeners, intervals }: Footprint) => [nodes, listeners, intervals].join()

/** Seconds. The longest timer runs for 40: after a call without an answer the phone waits before it asks how things stand. */
const LONGEST_REST = 45

/** Shows the taxi's panel at home, so that each measurement finds the same one. */
async function showTaxi(page: Page): Promise<void> {
  const others = Object.values(titles).slice(1)
  const other = page.getByRole('button', { name: new RegExp(`^(${others.join('|')})$`) })
  if (!(await other.isVisible())) return
  await other.click()
  await page.getByRole('button', { name: 'E-Hailing', exact: true }).last().click()
}

type Timers = Pick<Footprint, 'timeouts' | 'intervals'>

/**
 * Measures the page while the driver's home is open, as soon as its counts have stopped changing. Then it waits for up
 * to `LONGEST_REST` seconds until no more timers run than `enough`.
 */
export async function footprintOf(
  page: Page,
  enough: Timers = { timeouts: 0, intervals: 0 },
): Promise<Footprint> {
  await showTaxi(page)
  // A notice has timers until it has folded away.
  await expect(page.locator('.phone-tray:not(.folded)')).toHaveCount(0)
  // The page keeps its side menu and the screen that was closed last, and the browser may keep the first screen drawn
  // after memory was freed. So free the memory, then open and close the settings: each measurement then finds the same
  // screens.
  await measure(page)
  await openFromMenu(page, 'Settings')
  await button(page, 'Back').click()
  // This does not press the button. It waits until the home can be used again.
  await button(page, 'Menu').click({ trial: true })
  let last = await measure(page)
  await expect
    .poll(async () => {
      const before = last
      last = await measure(page)
      return countsOf(last) === countsOf(before)
    })
    .toBe(true)
  // Some timers belong to what the day did last, such as a call that may still take too long, or to a notice that has
  // come since. They end by themselves.
  let { timeouts, intervals } = last
  const isEnough = () => timeouts <= enough.timeouts && intervals <= enough.intervals
  for (let second = 0; second < LONGEST_REST && !isEnough(); second++) {
    await page.waitForTimeout(1000)
    const now = await measure(page)
    timeouts = Math.min(timeouts, now.timeouts)
    intervals = Math.min(intervals, now.intervals)
  }
  return { ...last, timeouts, intervals }
}

/**
 * How much more a page may hold after 25 jobs: less than one listener and two nodes for each job. Most of the memory is
 * for functions that ran for the first time.
 */
const ROOM: Footprint = { megabytes: 1, listeners: 20, nodes: 40, intervals: 0, timeouts: 3 }

export function expectNoGrowth(before: Footprint, after: Footprint): void {
  const grown = Object.entries(ROOM).filter(([what, room]) => {
    const key = what as keyof Footprint
    return after[key] - before[key] > room
  })
  expect(grown, `from ${JSON.stringify(before)} to ${JSON.stringify(after)}`).toEqual([])
}
