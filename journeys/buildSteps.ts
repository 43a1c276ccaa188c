import type { Page } from 'playwright'
import type { BuildFile } from '../src/platform/workerWords'
import { expect } from './journey'

/** The addresses of the files that the phone holds. */
export const heldFiles = (page: Page) =>
  page.evaluate(async () =>
    (await (await caches.open('files')).keys()).map(({ url }) => new URL(url).pathname),
  )

/** The builds that the phone keeps. The first is the one that it starts. */
export const keptBuilds = (page: Page): Promise<BuildFile[][]> =>
  page.evaluate(async () => (await (await caches.match('builds', { cacheName: 'notes' }))?.json()) ?? [])

/** How many starts in a row no page has called good. After some of them the phone takes its build for broken. */
export const silentStarts = (page: Page): Promise<number> =>
  page.evaluate(async () => (await caches.match('silent starts', { cacheName: 'notes' }))?.json())

/** Waits until the phone holds all files that it fetches ahead of the build that it starts. */
export async function untilHeld(page: Page): Promise<void> {
  const missing = async () => {
    const [build] = await keptBuilds(page)
    const files = await heldFiles(page)
    return (
      build?.filter(({ url, held }) => held !== 'used' && !files.includes(`/${url}`)).length ??
      Number.POSITIVE_INFINITY
    )
  }
  // There are hundreds of files, so each wait is only for some more of them.
  for (let left = Number.POSITIVE_INFINITY; left > 0; left = await missing())
    await expect.poll(missing, { intervals: [1000] }).toBeLessThan(Math.max(1, left - 20))
}
