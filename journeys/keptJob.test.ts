/*
 * Loses calls, replies and whole pages while a job is under way, and checks that the job, its
 * price and its tolls still come out right. `setOut` brings a service past the pickup; then routes
 * on the page spoil chosen calls while the desk moves the world on behind the phone's back. What
 * the phone shows after a reload, a new message or a new try must agree with what the server has
 * booked. The journeys in the loop run for each service, the toll journey only where there are
 * tolls.
 */
import type { Page } from 'playwright'
import { amountOf, figures, jobRows, openSummary } from './earningsSteps'
import { type Desk, expect, journey } from './journey'
import { loseReply, stopNextCall } from './lostReply'
import { installClock } from './phoneClock'
import { parcel, type Service, services } from './services'
import { button, expectTold } from './steps'
import { takeWholeBrowser } from './wholeBrowser'
import { offlineButton } from './workSteps'

takeWholeBrowser()

async function setOut(service: Service, page: Page, desk: Desk): Promise<void> {
  await service.startWork(page, desk)
  await service.request(desk)
  await service.accept(page)
  await service.pickUp(page, desk)
}

for (const service of services) {
  const { name, shows, paths, events, addToll } = service

  journey(
    `${name}: the whole road is charged despite a stray cancellation, a lost reply to the end and a reload`,
    async ({ page, desk }) => {
      await setOut(service, page, desk)
      await service.drive(desk)

      // Builds the message from the inside out: an `idField` of "a.b" first gives { b: 987654 }
      // and then { a: { b: 987654 } }.
      const named = service.idField.split('.').reduceRight<unknown>((id, field) => ({ [field]: id }), 987654)
      const stranger = JSON.stringify(named)
      await desk.do('inbox', { event: events.cancellation, body: stranger })
      const isRead = page.waitForResponse(paths.job)
      // This cancellation names no job, so the phone has to ask the server. That answer shows that
      // the messages have been worked on before the screen is checked.
      await desk.do('inbox', { event: events.cancellation, body: '{}' })
      await isRead
      await expect(shows.underWay(page)).toBeVisible()

      await page.route(paths.end, loseReply)
      await page.route(paths.job, route => route.abort())
      // It waits for the request and not for a response, since the route above aborts the call and
      // no response will come.
      const isReadAgain = page.waitForRequest(paths.job)
      await service.askToEnd(page, desk)
      await isReadAgain
      await service.expectJobs(desk, 'completed')
      // The network comes back only after the page has gone, so that the new page has to find out that the job is done.
      await page.goto('about:blank')
      await page.unrouteAll()
      // The road may be sent while the page is still loading, so the wait has to start before
      // that.
      const isRoadSent = page.waitForRequest(paths.road)
      await page.goto('/')
      if (service.expectFullRoad) await service.expectFullRoad(desk)
      else await expect(shows.fare(page)).toContainText(service.fullFare)
      await isRoadSent
    },
  )

  journey(
    `${name}: the server's status decides if the reply to the end is lost or a cancellation names no job`,
    async ({ page, desk }) => {
      await setOut(service, page, desk)
      await page.route(paths.end, loseReply)
      await service.askToEnd(page, desk)
      await shows.doneButton(page).waitFor()
      // Where the driver collects the price before the end, the end screen does not show it.
      const amount = service.expectFullRoad ? service.fullFare : await amountOf(shows.fare(page))
      await shows.doneButton(page).click()
      await expect(offlineButton(page)).toBeVisible()

      await service.request(desk)
      // The server hears no step after the accept. At the pickup the phone takes one by itself, and the refusal would
      // tell it of the cancellation. For the same reason the job cannot be read any more once its screen is open.
      const secondJob = new RegExp(paths.job.source.replace('\\d+', '5002'))
      const heard: Promise<unknown>[] = []
      let isAccepted = false
      let isDeaf = false
      await page.route(secondJob, async route => {
        const request = route.request()
        const isStep = request.method() !== 'GET'
        // Returning without an answer leaves the call hanging, which the phone cannot take for a
        // refusal. The first step passes and sets `isAccepted`, the next one hangs; reads pass
        // until `isDeaf` is set.
        if (isDeaf || (isStep && isAccepted)) return
        isAccepted ||= isStep
        heard.push(request.response())
        await route.continue()
      })
      await service.accept(page)
      isDeaf = true
      // Calls that were let through before must be answered first. Otherwise one of them could
      // still bring the news of the cancellation that follows.
      await Promise.all(heard)
      await desk.do('cancel', { told: 'N' })
      await expect(shows.accepted(page)).toBeVisible()
      // The phone can read the job again from here on, and the message without a job gives it the
      // reason to do so.
      await page.unroute(secondJob)
      await desk.do('inbox', { event: events.cancellation, body: '{}' })
      await expect(offlineButton(page)).toBeVisible()

      await openSummary(page, name)
      // The newest job comes first, so the completed one, whose amount was noted above, is the
      // last row.
      await expect(jobRows(page)).toHaveText([/Cancelled$/, /(Completed|Delivered)$/])
      await expect(figures(page)).toHaveText([/^1\D/, /^0h : \dm/])
      await jobRows(page).last().getByText(amount).click()
      await expect(page.getByRole('heading', { name: 'Summary' })).toBeHidden()
      await expect(page.getByText(amount).filter({ visible: true }).first()).toBeVisible()
    },
  )

  const { tolls } = paths
  if (addToll && tolls)
    journey(`${name}: a toll counts once and an alarm gets through on a bad line`, async ({ page, desk }) => {
      await setOut(service, page, desk)
      await page.route(/alert\/sos/, route => route.abort())
      await button(page, 'SOS').click()
      await expectTold(page, /^Your alarm waits for a connection/)
      // Counts the tolls that get as far as the server. An aborted call does not count, but one
      // whose reply is lost does.
      let booked = 0
      let lost: 'reply' | 'call' | 'reply and list' | 'nothing' = 'reply'
      await page.route(tolls, route => {
        if (route.request().method() === 'GET')
          return lost === 'reply and list' ? route.abort() : route.continue()
        if (lost === 'call') return route.abort()
        booked++
        return lost === 'nothing' ? route.continue() : loseReply(route)
      })

      // All tolls have the same amount, so that an earlier one could be mistaken for the one in doubt.
      async function tryToll(mishap: typeof lost, text: string, count: number) {
        lost = mishap
        // The check of `addToll` around this journey does not reach into a function declaration,
        // hence the `?.`.
        await addToll?.(page, '1.50')
        await expectTold(page, text)
        expect(booked).toBe(count)
      }
      await tryToll('reply', 'Tolls added sucessfully', 1)
      // The toll is booked, but the phone can neither hear that nor look it up in the list, so it
      // has to report a failure and keep the toll in doubt.
      await tryToll('reply and list', 'Something went wrong', 2)
      await page.unroute(/alert\/sos/)
      await page.reload()
      const calls = async () => (await desk.log()).map(({ title }) => title)
      await expect.poll(calls).toContainEqual(expect.stringMatching('SOS of Ada at'))
      await service.reopen?.(page)
      lost = 'nothing'
      await addToll(page, '1.50')
      // The phone asks for the list by itself, too, and may have had it by now.
      await expect(
        page.getByText(/^Your earlier toll of USD 1.50 (has been|is still being) added/),
      ).toBeVisible()
      await expectTold(page, 'Tolls added sucessfully')
      await page.getByRole('button', { name: 'No', exact: true }).click()
      // The count goes from 2 to 3 here, which also proves that the "No" before it sent nothing.
      await tryToll('nothing', 'Tolls added sucessfully', 3)
      await tryToll('call', 'Something went wrong', 3)
    })
}

journey(
  'a toll that was lost with its page is sent again by itself, and collected',
  async ({ page, desk }) => {
    const clock = await installClock(page)
    await setOut(parcel, page, desk)
    // The call has to be caught before the page is reloaded, so the trap is set before the toll is
    // added.
    const isSent = stopNextCall(page, /parcel\/tolls/)
    await parcel.addToll?.(page, '25')
    await isSent
    await page.reload()
    await expect(button(page, 'COMPLETE')).toBeVisible()
    // By then even a slow server would have booked it.
    await clock.pass(40)
    await expectTold(page, 'Tolls added sucessfully')
    await button(page, 'COMPLETE').click()
    // The 30.10 holds the toll of 25 once; a second booking would raise the sum by another 25.
    await expect(page.getByText('Did you collect cash USD 30.10 from customer?')).toBeVisible()
    await page.keyboard.press('Escape')
    await parcel.end(page, desk)
    await expect(parcel.shows.fare(page)).toContainText('USD 30.10')
  },
)
