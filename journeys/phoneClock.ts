import type { Page, Request } from 'playwright'
import { expect } from './journey'

/** The calls that the phone gives up if they have had no answer for too long by its own clock. */
const CALLS = /\/api\/v3/

/**
 * Gives the page a clock that a journey can move ahead, so that it need not sit out what the application waits for. Do
 * it before the page is opened.
 */
export async function installClock(page: Page) {
  const underWay = new Set<Request>()
  page.on('request', request => CALLS.test(request.url()) && underWay.add(request))
  page.on('requestfinished', request => underWay.delete(request))
  page.on('requestfailed', request => underWay.delete(request))
  await page.clock.install()

  return {
    /**
     * Lets so many seconds pass. Only the last one runs at its own pace, so that the page shows what came of the others: else
     * a look after this could come too early. It first waits for the answers to all calls, since the phone would take the
     * jump for a server that does not answer. It does not wait for the calls that `unanswered` matches, so the phone
     * may give these up.
     */
    async pass(seconds: number, unanswered?: RegExp): Promise<void> {
      const calls = () => [...underWay].map(request => request.url()).filter(url => !unanswered?.test(url))
      await expect.poll(calls, 'calls without an answer').toEqual([])
      if (seconds === 0) return
      await page.clock.fastForward((seconds - 1) * 1000)
      await page.clock.runFor(1000)
    },
  }
}

export type Clock = Awaited<ReturnType<typeof installClock>>
