/*
 * Lets calls of the phone hang and checks that the driver can go on working. `hang` puts a gate
 * before a path, the clock passes the time after which the spinner has to go, and opening the gate
 * lets the late answer in. The first journey runs for each service, with a toll part for those
 * that have tolls; the second takes a taxi driver through a late list and a late sheet.
 */
import type { Page } from 'playwright'
import { expect, journey } from './journey'
import { installClock } from './phoneClock'
import { services } from './services'
import { button, expectTold } from './steps'
import { accept, arrive, fold, jumpTo, setOut, shortTrip, startWork, unfold } from './taxiSteps'

/** Holds all calls of this path, or only the first one, until `release` is called. */
async function hang(page: Page, path: RegExp, { isOnlyFirst = false } = {}): Promise<() => void> {
  let release = () => {}
  // The promise runs its function at once, so `release` is the real one before any call arrives.
  // Once it is resolved, later calls pass without waiting.
  const released = new Promise<void>(resolve => {
    release = resolve
  })
  let isFirst = true
  await page.route(path, async route => {
    if (isFirst || !isOnlyFirst) {
      // This has to be noted before the wait. Otherwise a second call that comes while the first
      // still hangs would be held as well.
      isFirst = false
      await released
    }
    // The phone may have given the call up, and the journey may be over.
    await route.continue().catch(() => {})
  })
  return release
}

const spinner = (page: Page) => page.getByRole('dialog', { name: 'Loading' })

for (const service of services) {
  const { name, shows, paths } = service

  journey(
    `${name}: calls that hang cover the job for 20 seconds at most, and do not hold back the amount`,
    async ({ page, desk }) => {
      const clock = await installClock(page)
      await service.startWork(page, desk)
      await service.request(desk)
      await service.accept(page)
      await service.pickUp(page, desk)

      if (service.addToll && paths.tolls) {
        const release = await hang(page, paths.tolls)
        await service.addToll(page, '2.50')
        await expect(spinner(page)).toBeVisible()
        await clock.pass(20, paths.tolls)
        await expect(spinner(page)).toBeHidden()
        await expectTold(page, 'Something went wrong')
        // The same toll again, while the first call is still held. The driver answers "No" to the
        // question, so that after the release the list must show 2.50 once and not twice.
        await service.addToll(page, '2.50')
        await expect(page.getByText(/^Your earlier toll of USD 2.50 is still being added/)).toBeVisible()
        await page.getByRole('button', { name: 'No', exact: true }).click()
        release()
        await expectTold(page, 'Tolls added sucessfully')
        await button(page, '+ Tolls').click()
        await button(page, 'View Tolls').click()
        await expect(page.getByText('USD 2.50')).toHaveCount(1)
        await button(page, 'Back').click()
      }

      await jumpTo(desk, 'Central Station', 'Dove Street')
      const amount = /\/fare\?|collect_cash/
      // The release is not kept, so this first call hangs to the end and the fare has to appear
      // without its answer, after 4 seconds instead of 20.
      await hang(page, amount, { isOnlyFirst: true })
      await service.askToEnd(page, desk)
      await clock.pass(4, amount)
      await expect(shows.fare(page)).toContainText('USD')
      await expect(shows.doneButton(page)).toBeEnabled()
    },
  )
}

journey('on a slow line a driver gets what he has waited for in vain', async ({ page, desk }) => {
  const clock = await installClock(page)
  await startWork(page, desk)
  await desk.do('request', shortTrip)
  await accept(page)

  // A list fills by itself.
  const reasons = /cancellation_reason/
  const showReasons = await hang(page, reasons)
  await unfold(page)
  await button(page, 'CANCEL TRIP').click()
  await button(page, 'YES, CANCEL').click()
  await expect(spinner(page)).toBeVisible()
  await clock.pass(20, reasons)
  await expect(button(page, 'RETRY')).toBeVisible()
  // Nobody has pressed RETRY: the late answer alone has to fill the list.
  showReasons()
  await expect(page.getByRole('radio', { name: 'I cannot reach the pickup' })).toBeVisible()
  await button(page, 'CONTINUE TRIP').click()
  await fold(page)

  // A sheet does not open over what he is doing by then, but at once when he presses again.
  await arrive(page)
  const prices = /\/pricing/
  const showPrices = await hang(page, prices, { isOnlyFirst: true })
  await button(page, 'Select Luggage').click()
  await expect(spinner(page)).toBeVisible()
  await clock.pass(20, prices)
  await expect(spinner(page)).toBeHidden()
  // Waiting begins before the release, or a quick answer could slip by. The next press comes only
  // when the prices have arrived.
  const answered = page.waitForResponse(prices)
  showPrices()
  await answered
  await button(page, 'Select Luggage').click()
  await expect(button(page, '+')).toBeVisible()
  await page.keyboard.press('Escape')
  await setOut(page)
})
