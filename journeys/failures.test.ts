/*
 * Checks what the driver sees when calls are refused, broken, late or unanswered, and that work
 * can go on afterwards. The desk's `disturb` action changes the server's answers, for one path or
 * for all, and 'as usual' ends that. Where the moment of a reply matters, `holdCalls` keeps it
 * back until the screen is ready, and where single requests matter, a route in the browser answers
 * in the server's place.
 */
import { randomBytes } from 'node:crypto'
import { expect, journey } from './journey'
import { holdCalls } from './lostReply'
import { installClock } from './phoneClock'
import { setOutWithRider } from './phoneSteps'
import { endSession, openSignedIn, SESSION_EXPIRED } from './signedIn'
import {
  acknowledge,
  button,
  enter,
  enterNumber,
  enterPassword,
  expectTold,
  home,
  openFirstTime,
  signInButton,
} from './steps'
import { accept, arrive, askToEnd, complete, driveTo, setOut, shortTrip, startWork } from './taxiSteps'
import { offlineButton } from './workSteps'

journey('each way in which a call can fail shows on the screen', async ({ page, desk }) => {
  // The clock is installed before the application opens, so that its timers run on it.
  const clock = await installClock(page)
  const driver = await desk.driver('ready')
  await openFirstTime(page)
  await signInButton(page).click()
  // A refusal with a message shows that message. One with only the code 1001 shows a text that
  // belongs to the code, and the last two share a general text.
  const failures = [
    [{ answer: 'refusal', message: 'Try again at noon' }, 'Try again at noon'],
    [{ answer: 'refusal', code: '1001' }, 'User does not exist!'],
    [{ answer: 'HTTP 500' }, 'Something went wrong'],
    [{ answer: 'no answer' }, 'Something went wrong'],
  ] as const
  for (const [failure, text] of failures) {
    await desk.do('disturb', { ...failure, path: 'check_phone' })
    await enter(page, 'Mobile Number', driver.phone_number)
    // The loading dialog shows that the call is under way. Only then is the clock moved, so the
    // test need not sit through the real wait.
    if (failure.answer === 'no answer') {
      await expect(page.getByRole('dialog', { name: 'Loading' })).toBeVisible()
      await clock.pass(60, /check_phone/)
    }
    await expectTold(page, text)
  }

  // A slow answer is no failure: the sign-in goes on after it.
  await desk.do('disturb', { answer: 'as usual', seconds: '1', path: 'check_phone' })
  await enter(page, 'Mobile Number', driver.phone_number)
  await enterPassword(page, driver.password)
  await expect(home(page)).toBeVisible()
})

journey('a session that the server ends leads back to the sign-in', async ({ page, desk }) => {
  const driver = await desk.driver('ready')
  await openSignedIn(page, driver)

  // The call is held before the reload, so that the home is on the screen when the 401 arrives.
  // Without this the reply could come while the splash still shows, which is the second case
  // below.
  const answerNow = await holdCalls(page, 'secondary_currency')
  await desk.do('disturb', { answer: 'HTTP 401', path: 'secondary_currency' })
  await page.reload()
  await expect(home(page)).toBeVisible()
  answerNow()
  await acknowledge(page, SESSION_EXPIRED)
  await expect(signInButton(page)).toBeVisible()

  // The same while the splash still shows.
  await openSignedIn(page, driver)
  await endSession(page, desk)
  await expect(signInButton(page)).toBeVisible()
})

journey('while the service is out the application can only be closed', async ({ page, desk }) => {
  await openSignedIn(page, await desk.driver('ready'))
  // The number is large enough to cover all the calls that follow, until the disturbance is ended
  // by hand.
  await desk.do('disturb', { answer: 'HTTP 503', calls: '1000' })
  await page.reload()
  await acknowledge(page, 'Service Not Available')
  // The server must answer again before the application is reopened, or it would meet the same
  // 503.
  await desk.do('disturb', { answer: 'as usual' })
  await page.getByRole('button', { name: 'Tap to open it again' }).click()
  await expect(signInButton(page)).toBeVisible()
})

journey(
  'a trip goes on although a balancer answers 503 just as the live link comes back',
  async ({ page, desk }) => {
    await setOutWithRider(page, desk)
    // The wait is set up before the link is cut, and the trip goes on only after a 503 has really
    // come in.
    const answer = page.waitForResponse(reply => reply.status() === 503)
    await desk.do('disturb', { answer: 'HTTP 503', calls: '1000' })
    await desk.do('cut')
    await answer
    await askToEnd(page)
    // The server still answers 503 here, so the end fails with a message but the trip stays open.
    // Once the answers are normal again, the same trip can be completed.
    await expectTold(page, 'Something went wrong')
    await desk.do('disturb', { answer: 'as usual' })
    await complete(page)
  },
)

journey("the maintenance screen shows the server's text, and can be left", async ({ page, desk }) => {
  const driver = await desk.driver('ready')
  const maintenance = { answer: 'maintenance', message: 'Back at noon' }
  await openFirstTime(page)
  await desk.do('disturb', { ...maintenance, path: 'check_phone' })
  await enterNumber(page, driver)
  await expect(page.getByRole('heading', { name: 'Under Maintenance' })).toBeVisible()
  await expect(page.getByText('Back at noon').first()).toBeVisible()
  // Leaving the screen leads back to where a number can be entered, and the second try meets no
  // maintenance.
  await button(page, 'Back').click()
  await enterNumber(page, driver)
  await enterPassword(page, driver.password)
  await expect(home(page)).toBeVisible()

  // As with the ended session, the reply is held until the home shows, so that the maintenance
  // screen has to cover a running application.
  const answerNow = await holdCalls(page, 'secondary_currency')
  await desk.do('disturb', { ...maintenance, path: 'secondary_currency' })
  await page.reload()
  await expect(home(page)).toBeVisible()
  answerNow()
  await expect(page.getByRole('heading', { name: 'Under Maintenance' })).toBeVisible()
  await button(page, 'Back').click()
  await expect(home(page)).toBeVisible()
})

journey(
  'maintenance costs no kilometre, and a refused picture of the road signs nobody out and is sent again',
  async ({ page, desk }) => {
    // The HTTP status is 200, and only the body tells of the maintenance.
    const maintenance = { json: { status: 0, message: 'Back at noon', under_maintainance: 'Y' } }
    const steps = /\/trip\/\d+/
    await startWork(page, desk)
    await desk.do('request', shortTrip)
    await accept(page)
    await arrive(page)
    // Just the PUT that moves the trip on gets this answer. Other calls to the same address still
    // reach the server.
    await page.route(steps, route =>
      route.request().method() === 'PUT' ? route.fulfill(maintenance) : route.fallback(),
    )
    await button(page, 'PICK UP').click()
    await expect(page.getByRole('heading', { name: 'Under Maintenance' })).toBeVisible()
    await page.unroute(steps)
    await button(page, 'Back').click()
    // This way is driven after the first PICK UP has failed and before the rider is set out with.
    // The distance sent at the end is checked against it below.
    await driveTo(desk, 'Central Station', 'Dove Street')
    await setOut(page)

    // The first picture gets a 503 and the second the maintenance text with status 200. Then the
    // list is empty and the third goes to the server, which gives 503, 200, 200.
    const answers = [{ status: 503 }, maintenance]
    const pictures: number[] = []
    await page.route('**/trip_image*', route => {
      const answer = answers.shift()
      return answer ? route.fulfill(answer) : route.fallback()
    })
    // The listener and the wait for the end both start before `complete`, which causes the calls
    // they look for.
    page.on('response', reply => reply.url().includes('trip_image') && pictures.push(reply.status()))
    const end = page.waitForRequest('**/trip/end*')
    await complete(page)
    expect(Number((await end).postDataJSON().distance)).toBeGreaterThan(0.35)
    await expect.poll(() => pictures).toEqual([503, 200, 200])
    await button(page, 'RATE RIDER').click()
    // The button to go offline shows that the driver is still signed in.
    await expect(offlineButton(page)).toBeVisible()
  },
)

journey('the remote log gets every entry, also of many large ones', async ({ page, desk }) => {
  await startWork(page, desk)
  // The desk's log is read afresh each time, and only entries of the remote log count.
  const heard = async () => JSON.stringify((await desk.log()).filter(({ title }) => title === 'MQTT Event'))
  const write = (event: string, body: object) =>
    desk.do('inbox', { driver: '1', event, body: JSON.stringify(body) })
  // Together they are more than a browser lets a page send at one time in reports, even when they are compressed.
  for (const event of ['First', 'Second', 'Third', 'Fourth']) {
    // Random bytes hardly shrink when compressed. Four times 18,000 bytes make 72,000, above the
    // 65,536 that browsers commonly allow for such reports at one time.
    await write(event, { text: randomBytes(18_000).toString('base64') })
    // The log is sent once a minute, but soon after an error, such as a message in a wrong format.
    await write('ReceiveMessage', { message: {} })
    // Each event must be in the log before the next is written, so a lost entry is noticed at once
    // and by its name.
    await expect.poll(heard).toContain(event)
  }
})
