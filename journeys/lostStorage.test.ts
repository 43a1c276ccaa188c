/*
 * These journeys take the browser's databases away, under a running page or at its start, and
 * expect the driver to keep his request, trip, distance and chat. `loseDatabases` goes into a
 * running page through `evaluate`, and as source text into an init script for loads still to come.
 * `endPage` then crashes the page and opens the application in a second page of the same context,
 * so what that one shows must come from something that outlived the first. The counters of page
 * loads tell a recovery in place from one by reload.
 */
import type { Page } from 'playwright'
import { type Loss, loseDatabases } from '#/testing/loseDatabases'
import { expect, journey } from './journey'
import { setOutWithRider } from './phoneSteps'
import { button, closeApplication, signInButton } from './steps'
import { accept, complete, driveTo, expectTrips, popup, shortTrip, startWork, unfold } from './taxiSteps'
import { comeBack, TAKEN } from './workSteps'

const losses: Loss[] = ['fails', 'fails late', 'hangs']

/** Counts how often the page loads from now on. */
function countStarts(page: Page): () => number {
  let starts = 0
  page.on('domcontentloaded', () => starts++)
  return () => starts
}

/** Waits until the phone has stored what the page has had since now, then ends the page as for want of memory. */
async function endPage(page: Page): Promise<Page> {
  // Taken before anything else, so that only a write made after this call can end the poll below.
  const since = Date.now()
  const next = await page.context().newPage()
  await closeApplication(next)
  // Asked in the second page, because a loss that `evaluate` put into the first does not reach
  // this one.
  const lastWrite = () =>
    next.evaluate(async () => {
      const request = indexedDB.open('sealed-storage')
      await new Promise(done => Object.assign(request, { onsuccess: done }))
      const entries = request.result.transaction('entries').objectStore('entries')
      const all = entries.getAll()
      await new Promise(done => Object.assign(all, { onsuccess: done }))
      request.result.close()
      // The highest revision is compared with a time in milliseconds. While there are no entries,
      // `Math.max()` gives -Infinity and the poll goes on.
      return Math.max(...all.result.map(({ revision }) => revision))
    })
  await expect.poll(lastWrite).toBeGreaterThan(since)
  const browser = await page.context().newCDPSession(page)
  // The listener must be there before the command, or the event could be missed. The command
  // itself is not awaited and its failure is swallowed, since the page that it ends may never
  // answer.
  const crash = page.waitForEvent('crash')
  browser.send('Page.crash').catch(() => {})
  await crash
  await next.goto('/')
  return next
}

for (const loss of losses) {
  journey(
    `the request for which the driver comes back is his though the storage ${loss} since a sleep`,
    async ({ page, desk }) => {
      await startWork(page, desk)
      const starts = countStarts(page)
      await page.evaluate(loseDatabases, loss)
      await Promise.all([comeBack(page), desk.do('request', shortTrip)])
      await expect(popup(page)).toBeVisible()
      const next = await endPage(page)
      // The count began after the first load, so zero means that the page got over the loss
      // without a reload.
      expect(starts()).toBe(0)
      await expect(popup(next)).toBeVisible()
      await accept(next)
      await expectTrips(desk, TAKEN)
    },
  )

  journey(`a driver whose storage ${loss} at a start goes on with his trip`, async ({ page, desk }) => {
    await setOutWithRider(page, desk)
    // An init script runs at each load before the page's own scripts, so the loss is there from
    // the start. The condition keeps it out of the frames.
    await page.addInitScript(`if (window === top) (${loseDatabases})('${loss}')`)
    const starts = countStarts(page)
    await page.reload()
    await expect(button(page, 'COMPLETE')).toBeVisible()
    expect(starts()).toBe(1)
  })
}

journey('no kilometre is lost with the storage', async ({ page, desk }) => {
  await setOutWithRider(page, desk)
  await page.evaluate<void, Loss>(loseDatabases, 'fails')
  await comeBack(page)
  // There and back, so that nobody can work out the road from its ends.
  await driveTo(desk, 'Central Station', 'Dove Street')
  await driveTo(desk, 'Town Hall', 'Grand Street')
  const next = await endPage(page)
  const end = next.waitForRequest(/\/trip\/end/)
  await complete(next)
  expect(Number((await end).postDataJSON().distance)).toBeGreaterThan(0.7)
})

journey("the rider's messages are there after the phone has ended the page", async ({ page, desk }) => {
  await startWork(page, desk)
  await desk.do('request', shortTrip)
  await accept(page)
  await desk.do('chat', { text: 'Back entrance, gate code 4711' })
  await unfold(page)
  await button(page, 'CHAT').click()
  await button(page, 'OKAY').click()
  const next = await endPage(page)
  await unfold(next)
  await button(next, 'CHAT').click()
  await expect(next.getByRole('log').getByRole('listitem')).toContainText(['gate code 4711', 'OKAY'])
})

/** Has the storage fail in the page and in all its frames, for so many starts or until it is mended. */
const loseForStarts = (page: Page, starts: number) =>
  page.addInitScript(
    `{
      const left = Number(localStorage.getItem('lost starts') ?? ${starts})
      if (window === top) {
        localStorage.setItem('lost starts', left - 1)
        window.isLost = left > 0
      }
      if (top.isLost && !localStorage.getItem('mended')) (${loseDatabases})('fails')
    }`,
  )

/** Closes the application, takes the storage away, and opens the application. Gives how often the page loads from then on. */
async function openWithout(page: Page, starts: number): Promise<() => number> {
  await closeApplication(page)
  // With `starts` at 1, the first load finds no count, stores 0 and loses the storage. The second
  // reads 0, stores -1 and keeps it. Frames do not count; they follow `top.isLost`.
  await loseForStarts(page, starts)
  const count = countStarts(page)
  await page.goto('/')
  return count
}

journey('if the storage says nothing at a start, the page starts once more', async ({ page, desk }) => {
  await setOutWithRider(page, desk)
  const starts = await openWithout(page, 1)
  await expect(button(page, 'COMPLETE')).toBeVisible()
  expect(starts()).toBe(2)
})

journey('a storage that comes back late brings the driver back to his trip', async ({ page, desk }) => {
  await setOutWithRider(page, desk)
  const starts = await openWithout(page, Number.MAX_SAFE_INTEGER)
  await expect(signInButton(page)).toBeVisible()
  // The loss lasts for every start here, yet the page may start over only once before it offers
  // the sign-in.
  expect(starts()).toBe(2)
  // The init script reads this only when a document loads, so documents that already run keep
  // their loss.
  await page.evaluate(() => localStorage.setItem('mended', 'yes'))
  await expect(button(page, 'COMPLETE')).toBeVisible()
})
