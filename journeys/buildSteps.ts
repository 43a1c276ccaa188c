import type { Page } from 'playwright'
import type { BuildFile } from '../src/platform/workerWords'
import { expect } from './journey'

/** The addresses of the files that the phone holds. */
export const heldFiles = (page: Page) =>
  page.evaluate(async () =>
    (await (await caches.open('files')).keys()).map(({ url }) => new URL(url).pathname),
  )

/** The builds that the phone keeps, the chosen one first. */
export const keptBuilds = (page: Page): Promise<BuildFile[][]> =>
  page.evaluate(async () => (await (await caches.match('builds', { cacheName: 'notes' }))?.json()) ?? [])

/** Waits until the phone holds all of the chosen build that it fetches ahead. */
export async function untilHeld(page: Page): Promise<void> {
  const missing = async () => {
    const [build] = await keptBuilds(page)
    const files = await heldFiles(page)
    return (
      build?.filter(({ url, held }) => held !== 'used' && !files.includes(`/${url}`)).length ??
      Number.POSITIVE_INFINITY
    )
  }
  // There are hundreds of files: what counts is that they keep coming.
  for (let left = Number.POSITIVE_INFINITY; left > 0; left = await missing())
    await expect.poll(missing, { intervals: [1000] }).toBeLessThan(Math.max(1, left - 20))
}
