/*
 * Checks what a driver keeps when his phone shows another application or freezes the page: the
 * road he is charged for, the link to the broker, and the requests and messages sent meanwhile.
 * Each journey hides or freezes the page, lets something happen through the desk or the positions,
 * wakes the page, and compares what the page and the desk then show.
 */
import { expect, journey } from './journey'
import { holdCalls } from './lostReply'
import {
  destination,
  driveUnseen,
  expectWholeRoad,
  meetRider,
  reportsAt,
  setOutWithRider,
  useOwnPositions,
} from './phoneSteps'
import { cover, fallAsleep, takeSleepingBrowser } from './sleepingBrowser'
import { button } from './steps'
import { accept, expectTrips, popup, shortTrip, startWork, unfold, untilLinked } from './taxiSteps'
import { changeTimers } from './timers'

// This replaces the browser for the journeys below, which need pages that can really be hidden and
// frozen.
takeSleepingBrowser()

journey(
  'the whole road of a trip is charged though the phone showed another application all the way',
  async ({ page, phone, desk }) => {
    await useOwnPositions(phone)
    await setOutWithRider(page, desk)

    const comeBack = await cover(page)
    await driveUnseen(page)
    // Longer than the application's pause between two looks, by the page's own timers.
    const stillHidden = await page.evaluate(
      () => new Promise<number>(resolve => setTimeout(() => resolve(Date.now()), 3000)),
    )
    await comeBack()
    await expectWholeRoad(page)

    // The page noted the time at the end of its wait of 3000 ms. If that was 10,000, reports later
    // than 7,000 are looked at. The drive was over by then, so a report from elsewhere than the
    // destination was made up.
    const invented = (await reportsAt(desk)).filter(
      ({ time, lat }) => time > stillHidden - 3000 && lat !== destination.latitude,
    )
    expect(invented).toEqual([])
  },
)

journey(
  'a trip is charged from its pickup though the server confirms that only while another application shows',
  async ({ page, phone, desk }) => {
    await useOwnPositions(phone)
    await meetRider(page, desk)
    // The calls are held before the tap, so that the confirmation of the pickup can't arrive until
    // release is called.
    const release = await holdCalls(page, 'v3.2/trip/')
    await button(page, 'PICK UP').click()
    const comeBack = await cover(page)
    await driveUnseen(page)
    release()
    // The button has to appear while the page is still covered. Coming back earlier would let the
    // confirmation arrive in a visible page, which is not the case under test.
    await expect.poll(() => button(page, 'COMPLETE').count()).toBe(1)
    await comeBack()
    await expectWholeRoad(page)
  },
)

journey(
  'a link that was lost behind another application, or while the page was frozen, comes back by itself',
  async ({ page, phone, desk }) => {
    await useOwnPositions(phone)
    await startWork(page, desk)
    const topics = async () => (await desk.driver('ready')).topics
    const browser = await phone.newCDPSession(page)
    const comeBack = await cover(page)
    await desk.do('cut', { seconds: '600' })
    await expect.poll(topics).toBe('')
    await desk.do('cut')
    await expect.poll(topics).toMatch('users/')

    // A frozen page runs no timers, so it can't open a new link by itself until it is made active
    // again. Before this, it was only hidden and had to recover in that state.
    await browser.send('Page.setWebLifecycleState', { state: 'frozen' })
    await desk.do('cut')
    await expect.poll(topics).toBe('')

    // The time is taken before the page wakes, so that reports from before the sleep don't count
    // as a sign of the new link.
    const back = Date.now()
    await browser.send('Page.setWebLifecycleState', { state: 'active' })
    await comeBack()
    // As long as no report is newer than the return, this gives 0 and the poll goes on.
    const firstReport = async () => (await reportsAt(desk)).find(({ time }) => time > back)?.time ?? 0
    await expect.poll(firstReport).toBeGreaterThan(0)
    console.log(`A position reached the broker ${(await firstReport()) - back} ms after the return`)
    await expect(button(page, 'RETRY')).toBeHidden()
    await desk.do('request', shortTrip)
    await expect(popup(page)).toBeVisible()
  },
)

journey(
  'requests and messages that came while the page was frozen are there afterwards, unless they were cancelled',
  async ({ page, desk }) => {
    await startWork(page, desk)
    const wake = await fallAsleep(page)
    await desk.do('cut')
    await expect.poll(async () => (await desk.driver('ready')).topics).toBe('')
    await desk.do('request', { ...shortTrip, seconds: '100' })
    const sentAt = Date.now()
    await desk.do('request', shortTrip)
    await desk.do('cancel', { by: 'the rider' })
    // More than 5 seconds have to pass asleep, or a countdown that starts only on waking could not
    // be told from a right one.
    await expect.poll(() => Date.now() - sentAt).toBeGreaterThan(5000)
    await wake()
    await expect(popup(page)).toBeVisible()
    // A busy machine looks late, so the seconds that have passed by then count.
    const secondsTooMany = async () => {
      const passed = (Date.now() - sentAt) / 1000
      return Number(await page.getByRole('timer').innerText()) - (100 - passed)
    }
    // If 6 seconds have passed, 94 are left of the 100. A countdown begun on waking would show
    // 100, which is 6 too many. One second is allowed for rounding.
    await expect.poll(secondsTooMany).toBeLessThanOrEqual(1)
    await accept(page)
    await expectTrips(desk, /accepted|arriving/, 'cancelled by the rider')

    // This time the link is not lost.
    const wakeAgain = await fallAsleep(page)
    await desk.do('chat', { trip: '5001', text: 'I am at the door' })
    await wakeAgain()
    await unfold(page)
    await button(page, 'CHAT').click()
    await expect(page.getByRole('log').getByText('I am at the door')).toBeVisible()
  },
)

journey(
  'a link that takes long to open after a sleep opens at its first try',
  async ({ page, phone, desk }) => {
    // A busy machine may need longer than the phone would allow.
    await phone.addInitScript(changeTimers, { waits: [12_000], times: 10 })
    await startWork(page, desk)
    const wake = await fallAsleep(page)
    await desk.do('hush', { seconds: '7' })
    await desk.do('cut')
    await expect.poll(async () => (await desk.driver('ready')).topics).toBe('')
    // The listener is in place before the page wakes, so that it counts the first attempt too. A
    // second attempt would make the list longer than one.
    const links: string[] = []
    page.on('websocket', socket => socket.url().endsWith('/mqtt') && links.push(socket.url()))
    await wake()
    await untilLinked(desk)
    expect(links).toHaveLength(1)
  },
)
