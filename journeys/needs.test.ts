/*
 * Each journey here spoils something that the application relies on early, a reply or the phone's
 * clock, and expects the driver to get work all the same. `questions` recognises the calls by
 * their requests, and `loseReplies` drops the replies until its returned function is called. After
 * that `comeBack` gives the application its occasion to ask again, and the journey goes on to a
 * real job to show that the answer has arrived.
 */
import type { Page, Request } from 'playwright'
import { SERVICE } from '../backend/core/services'
import { expect, journey } from './journey'
import { loseReply } from './lostReply'
import { doJob, parcel } from './services'
import { expectTold, signIn } from './steps'
import { accept, popup, shortTrip, startWork } from './taxiSteps'
import { comeBack, goOnline } from './workSteps'

const HOUR = 3_600_000

/** What the application asks at the beginning of a session. */
const questions = {
  clock: request => request.method() === 'HEAD',
  device: request => /format=json/.test(request.url()),
  regions: request => /company_region/.test(request.url()),
  settings: request => /(service|module)_config/.test(request.url()),
  currency: request => /secondary_currency/.test(request.url()),
  operator: request => /driver\/detail/.test(request.url()),
  vehicle: request => /vehicle\/assign/.test(request.url()),
  'push token': request => request.method() === 'PUT' && /auth\/user/.test(request.url()),
} satisfies Record<string, (request: Request) => boolean>

/**
 * Loses the replies to the calls that `isAsked` picks. The function that this gives waits for the first loss and ends
 * it.
 */
async function loseReplies(page: Page, isAsked: (request: Request) => boolean): Promise<() => Promise<void>> {
  let lost = 0
  let isLosing = true
  await page.route('**/*', async route => {
    // `fallback` passes the call on to routes registered earlier, such as that of `giveOperator`.
    if (!isLosing || !isAsked(route.request())) return route.fallback()
    await loseReply(route)
    lost++
  })
  return async () => {
    // Without a loss the journey would prove nothing, so the line is not mended before there was
    // one.
    await expect.poll(() => lost).toBeGreaterThan(0)
    isLosing = false
  }
}

/** Gives the driver an operator, as the back end's drivers have none. */
const giveOperator = (page: Page) =>
  page.route(/driver\/detail/, async route => {
    const response = await route.fetch()
    const { data, ...reply } = await response.json()
    await route.fulfill({ response, json: { ...reply, data: { ...data, operator_id: 801 } } })
  })

journey.for(Object.entries(questions))(
  'a driver can work without a reload although the first question for the %s got no answer',
  async ([, isAsked], { page, desk }) => {
    // This must come before the loss, as Playwright tries the latest route first. The other way
    // round, this route would answer the call for `operator` and it could never be lost.
    await giveOperator(page)
    const mendLine = await loseReplies(page, isAsked)
    const firstReply = page.waitForResponse(response => isAsked(response.request()))
    await signIn(page, await desk.driver('ready'))
    await mendLine()
    await comeBack(page)
    await firstReply

    await goOnline(page)
    // The request is made only once the desk lists the phone's topic, so that somebody is
    // listening for it.
    await expect.poll(async () => (await desk.driver('ready')).topics).toMatch('users/')
    await desk.do('request', shortTrip)
    await expect(popup(page)).toBeVisible()
    const answer = page.waitForRequest(
      request => /\/trip\/\d+/.test(request.url()) && request.method() === 'PUT',
    )
    await accept(page)
    // 801 is the number from `giveOperator`. It and the vehicle show that what was asked again has
    // reached the answer to the request.
    expect((await answer).postDataJSON()).toMatchObject({ operator_id: 801, vehicle_id: expect.anything() })
  },
)

journey(
  'a courier hears of orders in his areas although the first question for these areas got no answer',
  async ({ page, desk }) => {
    await desk.do('configure', { dm_008: 'Y', dmc_008_001: 'Y' })
    await desk.do('driver', { services: String(SERVICE.food) })
    await desk.do('service-area', { areas: 'both' })
    await signIn(page, await desk.driver('ready'))
    // The same question comes before the driver goes online, and decides whether he may. That one gets its answer.
    let isOnline = false
    // This test has a memory: the first `change_status` sets `isOnline` for good, and only calls
    // for the areas from then on are lost.
    const mendLine = await loseReplies(page, request => {
      isOnline ||= request.url().includes('change_status')
      return isOnline && request.url().includes('service_area')
    })
    await goOnline(page)
    await mendLine()
    await comeBack(page)

    await expect.poll(async () => (await desk.driver('ready')).topics).toMatch('servicearea/')
    await desk.do('food-request', { way: 'in the list of open orders' })
    await expectTold(page, /New Broadcast Request/)
  },
)

journey(
  'a phone whose clock is an hour ahead works from its first start on, and proves a handover by a photo',
  async ({ page, desk }) => {
    // The clock is set before the sign-in, so that the application never sees the right time.
    await page.clock.install({ time: Date.now() + HOUR })
    await desk.do('driver', { services: String(SERVICE.parcel) })
    await startWork(page, desk, signIn)
    await doJob(parcel, page, desk)
    await expect(parcel.shows.doneButton(page)).toBeVisible()
    const refused = (await desk.log()).filter(({ failed }) => failed)
    // Titles are compared rather than a count, so that a failure names the refused calls.
    expect(refused.map(({ title }) => title)).toEqual([])
  },
)
