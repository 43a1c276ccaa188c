import type { Page } from 'playwright'
import { expect, journey } from './journey'
import { tapLink } from './overhear'
import { services } from './services'
import { button } from './steps'
import { amountField, openForm, openWallet } from './walletSteps'
import { offlineButton, TAKEN } from './workSteps'

/** The calls by which the home asks for the driver's work. */
const WORK = /active_trip|order\/list/

const secondsLeft = async (page: Page) => Number(await page.getByRole('timer').innerText())

for (const service of services) {
  const { name, shows, paths, events } = service

  journey(`${name}: a job assigned while the link was down opens when it is back`, async ({ page, desk }) => {
    const tap = await tapLink(page, events.request)
    await service.startWork(page, desk)
    tap.loses = true
    // A slow phone may still be asking because of its first link, and would find the job.
    const first = tap.links
    await page.route(WORK, route => (tap.links > first ? route.fallback() : route.abort()))
    await service.assign(desk)
    await expect.poll(() => tap.bodies).toHaveLength(1)
    await desk.do('cut')
    await service.reopen?.(page)
    await expect(shows.accepted(page)).toBeVisible()
  })

  journey(
    `${name}: the driver keeps the job if the reply to his accept is lost, and during maintenance`,
    async ({ page, desk }) => {
      await service.startWork(page, desk)
      await service.request(desk)
      // The server hears the accept. Its reply is lost, and whatever the phone asks afterwards gets no answer.
      await page.route(paths.job, async route => {
        if (route.request().method() === 'PUT') await route.fetch()
        await route.abort()
      })
      let questions = 0
      await page.route(WORK, route => {
        questions++
        return route.abort()
      })
      await shows.acceptButton(page).click()
      await expect(offlineButton(page)).toBeVisible()
      const atHome = questions
      await expect.poll(() => questions).toBeGreaterThan(atHome)
      await page.unrouteAll()
      await expect(shows.accepted(page)).toBeVisible()

      await page.route(paths.job, route =>
        route.fulfill({ json: { status: 0, message: 'Back soon', under_maintainance: 'Y' } }),
      )
      // The job opens by itself, and the maintenance covers it at once.
      await page.reload()
      await expect(page.getByRole('heading', { name: 'Under Maintenance' })).toBeVisible()
      await page.unrouteAll()
      await button(page, 'Back').click()
      // The job that the maintenance screen has covered opens by itself, or waits in its list.
      await service.reopen?.(page)
      await expect(shows.accepted(page)).toBeVisible()
      await service.expectJobs(desk, TAKEN)
    },
  )

  journey(
    `${name}: if the driver's accept never arrives, the request is there again, in a new page too`,
    async ({ page, desk }) => {
      await service.startWork(page, desk)
      await service.request(desk)
      await page.route(paths.job, route => route.abort())
      await shows.acceptButton(page).click()
      await expect(offlineButton(page)).toBeVisible()
      await page.reload()
      await expect(offlineButton(page)).toBeVisible()
      await page.unrouteAll()
      await service.accept(page)
      await service.expectJobs(desk, TAKEN)
    },
  )

  journey(
    `${name}: a driver who refuses a request is back at his wallet, with all that he has typed`,
    async ({ page, desk }) => {
      await service.startWork(page, desk)
      await openWallet(page)
      await openForm(page, '12')
      await service.request(desk)
      await expect(shows.popup(page)).toBeVisible()
      await button(page, 'Reject').click()
      await button(page, 'YES').click()
      await expect(shows.popup(page)).toBeHidden()
      await expect(amountField(page)).toHaveValue('12')
    },
  )

  journey(`${name}: the request, the road and the amount to collect are kept`, async ({ page, desk }) => {
    const tap = await tapLink(page, events.request)
    await service.startWork(page, desk)
    await service.request(desk)
    const atFirst = await secondsLeft(page)
    await expect.poll(() => secondsLeft(page)).toBeLessThan(atFirst - 1)
    const before = await secondsLeft(page)
    await page.reload()
    await expect(shows.popup(page)).toBeVisible()
    expect(await secondsLeft(page)).toBeLessThanOrEqual(before)
    await service.accept(page)
    await service.pickUp(page, desk)

    // The running job's own request comes a second time.
    await desk.do('inbox', { event: events.request, body: tap.bodies[0] ?? '' })
    await expect.poll(() => tap.bodies).toHaveLength(2)
    await service.drive(desk)
    await expect(shows.underWay(page)).toBeVisible()
    await service.end(page, desk)
    await service.expectFullRoad?.(desk)
    await expect(shows.fare(page)).toContainText(service.fullFare)

    await page.reload()
    await expect(shows.fare(page)).toContainText(service.fullFare)
    await expect.poll(async () => (await desk.driver('ready')).topics).toMatch('users/')
    await service.request(desk)
    await shows.acceptButton(page).click()
    await expect(shows.fare(page)).toContainText(service.fullFare)
    await shows.doneButton(page).click()
    await expect(shows.accepted(page)).toBeVisible()
    await service.expectJobs(desk, 'completed', TAKEN)
  })
}
