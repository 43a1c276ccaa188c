/*
 * Plays parts of a driver's working day and checks how his status and online hours reach the
 * platform. Each journey signs in and goes online; what differs is the trouble around it, such as
 * a reload, a page left in the middle of a call, or a midnight with failing reports. Hours are
 * read back through desk.driver, as seconds under dates. Where minutes must pass, installClock
 * comes before signIn, and workFor then moves the clock and the car.
 */
import type { Page } from 'playwright'
import { type Desk, expect, journey } from './journey'
import { keepReply } from './lostReply'
import { type Clock, installClock } from './phoneClock'
import { button, signIn, signInButton } from './steps'
import { jumpTo } from './taxiSteps'
import { goOffline, goOnline, offlineButton, onlineButton } from './workSteps'

journey('the desk follows a driver through his day', async ({ page, desk, deskPage }) => {
  const driver = await desk.driver('ready')
  const road = deskPage.getByRole('region', { name: 'On the road' })
  const row = road.getByRole('row', { name: driver.name })
  await signIn(page, driver)
  await goOnline(page)
  await expect(row).toContainText('Taxi')
  await expect(row).toContainText('Grand Street')
  await expect(road.getByRole('img', { name: driver.name })).toBeVisible()

  await desk.do('drive', { to: 'Central Station', speed: '150' })
  await expect(row).toContainText('Dove Street')
  await expect(row).toContainText('Central Station')
  await expect(button(page, 'You are in Queue View More')).toBeVisible()

  await goOffline(page)
  await expect(row).toContainText('offline')
  await expect(row).toContainText(/00:\d\d:\d\d/)
  await expect(row).not.toContainText('Central Station')

  await button(page, 'Menu').click()
  await button(page, 'Logout').click()
  await button(page, 'Yes').click()
  await expect(signInButton(page)).toBeVisible()
})

/**
 * In seconds, as clock.pass takes them; sums with dates multiply by 1000.
 */
const MINUTE = 60

/** Lets minutes pass, then moves the car and waits until the platform has heard of it. */
async function workFor(clock: Clock, desk: Desk, minutes: number, place: string, address: string) {
  // With 0 minutes the clock does not jump, but pass still waits for the answers to open calls
  // before the car moves.
  await clock.pass(minutes * MINUTE)
  await jumpTo(desk, place, address)
}

journey('after a reload a driver is online again, and his hours go on', async ({ page, desk }) => {
  const clock = await installClock(page)
  const driver = () => desk.driver('ready')
  await signIn(page, await driver())
  const start = Date.now()
  await goOnline(page)
  await workFor(clock, desk, 0, 'Central Station', 'Dove Street')
  await workFor(clock, desk, 1, 'Town Hall', 'Grand Street')
  // Nothing here goes online again after this, so the second stretch counts only if the page takes
  // up its work by itself.
  await page.reload()
  await workFor(clock, desk, 0, 'Central Station', 'Dove Street')
  await workFor(clock, desk, 1, 'Town Hall', 'Grand Street')
  await goOffline(page)

  const hours = async () => Object.values((await driver()).hours)
  await expect.poll(hours).toHaveLength(1)
  const [seconds = 0] = await hours()
  expect(seconds).toBeGreaterThanOrEqual(2 * MINUTE)
  // The clock jumps give 120 seconds and the real run adds its own: with 20 seconds since the
  // start the limit is 141, one of them for rounding.
  expect(seconds).toBeLessThan(2 * MINUTE + (Date.now() - start) / 1000 + 1)
})

journey('a driver who goes offline and closes the application is offline', async ({ page, desk }) => {
  await signIn(page, await desk.driver('ready'))
  await goOnline(page)
  await page.route('**/change_status*', keepReply)
  const isAsked = page.waitForRequest('**/change_status*')
  await offlineButton(page).click()
  await button(page, 'YES').click()
  await isAsked
  // Leaves only after the request is out, otherwise the page could go before it has asked at all.
  await page.goto('about:blank')
  await page.unrouteAll()
  await page.goto('/')
  await expect(onlineButton(page)).toBeVisible()
  await goOnline(page)
})

journey('hours are counted though a page was closed as it made its files', async ({ page, desk }) => {
  await page.goto('/')
  // Storage belongs to the origin, so the page is opened first. This runs before signing in, so
  // that the work after it meets folders with a single empty file.
  await page.evaluate(async () => {
    const home = await navigator.storage.getDirectory()
    const databases = await home.getDirectoryHandle('.databases', { create: true })
    const files = await databases.getDirectoryHandle('.opaque', { create: true })
    await files.getFileHandle('first', { create: true })
  })
  await signIn(page, await desk.driver('ready'))
  await goOnline(page)
  // The hours count from the moment of the live link.
  await expect.poll(async () => (await desk.driver('ready')).topics).not.toBe('')
  // Whole seconds are counted, and a quick machine takes less than one to go offline again.
  await page.waitForTimeout(2000)
  await goOffline(page)
  await expect.poll(async () => Object.values((await desk.driver('ready')).hours)).toHaveLength(1)
})

/**
 * Moves the phone to a time zone in which it is 23:58, and gives the date there and the next one. The platform would
 * refuse a phone whose clock is far off.
 */
async function goWhereMidnightIsNear(page: Page): Promise<[string, string]> {
  const now = new Date().setUTCSeconds(0, 0)
  const day = 24 * 60 * MINUTE * 1000
  const midnight = Math.round(now / day) * day
  // At 15:20 UTC the nearest midnight is the next one and the offset is +08:38; at 09:00 it is the
  // one just past and the offset is -09:02. Both give a local time of 23:58. Taking the nearest
  // midnight keeps the offset within about twelve hours either way.
  const offset = midnight - 2 * MINUTE * 1000 - now
  const timezoneId = `GMT${offset < 0 ? '-' : '+'}${new Date(Math.abs(offset)).toISOString().slice(11, 16)}`
  const session = await page.context().newCDPSession(page)
  await session.send('Emulation.setTimezoneOverride', { timezoneId })
  const dateOf = (time: number) => new Date(time).toISOString().slice(0, 10)
  return [dateOf(midnight - 1), dateOf(midnight)]
}

journey(
  'online hours that could not be sent at midnight are sent later under their own date',
  async ({ page, desk }) => {
    const clock = await installClock(page)
    const driver = () => desk.driver('ready')
    const hours = async () => (await driver()).hours
    await signIn(page, await driver())
    const start = Date.now()
    await goOnline(page)
    // On a slow machine midnight may come at any of the steps that follow.
    await desk.do('disturb', { answer: 'HTTP 500', path: 'update_hours' })
    // Has no time limit, as the report waits for midnight, and starts listening before the zone
    // changes so as not to miss it.
    const report = page.waitForRequest(/update_hours/, { timeout: 0 })
    const [day, nextDay] = await goWhereMidnightIsNear(page)
    await workFor(clock, desk, 0, 'Central Station', 'Dove Street')
    await workFor(clock, desk, 1, 'Town Hall', 'Grand Street')
    await workFor(clock, desk, 1, 'Central Station', 'Dove Street')
    // There is no response if the clock moved just as the phone sent the report, since the phone then gives it up.
    await (await report).response()
    await workFor(clock, desk, 1, 'Town Hall', 'Grand Street')
    expect(await hours()).toEqual({})
    await goOffline(page)

    await expect.poll(async () => Object.keys(await hours()).sort()).toEqual([day, nextDay])
    const { [day]: before = 0, [nextDay]: after = 0 } = await hours()
    // How the three minutes split depends on the second at which the zone changed: from 23:58:40
    // about 80 seconds fall before midnight and 100 after. So each day has only an upper limit,
    // while the sum must reach 180.
    const most = 2 * MINUTE + (Date.now() - start) / 1000 + 1
    expect(before).toBeLessThan(most)
    expect(after).toBeLessThan(most)
    expect(before + after).toBeGreaterThanOrEqual(3 * MINUTE)
  },
)
