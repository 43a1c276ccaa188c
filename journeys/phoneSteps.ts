import type { BrowserContext, Page } from 'playwright'
import { drive } from '../backend/town/directions'
import { corner } from '../backend/town/streets'
import { type Place, placeAt, pointAt } from '../backend/town/town'
import { type Desk, expect } from './journey'
import { services } from './services'
import { arrive, complete, setOut } from './taxiSteps'

/** Half a kilometre round three corners, from near the Town Hall. */
const road = drive(placeAt(corner(0, 0.5)), placeAt(corner(1.5, -1)))
const departure = road.path.at(0) as Place
export const destination = road.path.at(-1) as Place

/** Gives the phone a clock that `setClock` and `driveUnseen` can move. Call this before the page is opened. */
export const useOwnClock = (phone: BrowserContext): Promise<unknown> =>
  phone.addInitScript(() => {
    const [now, ask] = [Date.now, window.fetch]
    const read = (entry: string) => Number(localStorage.getItem(entry))
    Date.now = () => now() + read('time passed') + read('clock set by')
    // The server's clock runs on by the time that has passed, but nobody sets it. The phone adds the "Age" of an answer
    // to the answer's time.
    window.fetch = async (...request) => {
      const answer = await ask(...request)
      if (request[1]?.method !== 'HEAD') return answer
      const headers = new Headers(answer.headers)
      headers.set('Age', String(read('time passed') / 1000))
      return new Response(null, { headers })
    }
  })

export const setClock = (page: Page, minutes: number): Promise<void> =>
  page.evaluate(by => localStorage.setItem('clock set by', String(by)), minutes * 60_000)

/**
 * Has the application ask the browser for its positions, as it does outside the local environment. Call this before the
 * page is opened.
 */
export async function useOwnPositions(phone: BrowserContext): Promise<void> {
  await useOwnClock(phone)
  await phone.setGeolocation(departure)
  await phone.addInitScript(() =>
    document.addEventListener('readystatechange', () => {
      const settings = document.getElementById('settings')
      if (!settings) return
      settings.textContent = JSON.stringify({ ...JSON.parse(settings.textContent), LOCATION_URL: '' })
      // The phone has given a precise position before. A busy browser may take half a minute for its first one, and then the
      // driver would read that he has not allowed it.
      localStorage.setItem('last-precise-position', String(Date.now()))
    }),
  )
}

/** Puts the car at the end of the road, while the application is hidden or closed. */
export async function driveUnseen(page: Page): Promise<void> {
  // Enough time passes for a car to drive this road.
  await page.evaluate(() => localStorage.setItem('time passed', '45000'))
  await page.context().setGeolocation(destination)
}

/** The positions that the broker has heard, the oldest first. */
export async function reportsAt(desk: Desk) {
  const reports = (await desk.log()).map(({ details }) => Object(details))
  return reports.filter(({ topic }) => topic?.endsWith('driver_location')) as { lat: number; time: number }[]
}

/** Brings the driver to the pickup of a taxi trip. */
export async function meetRider(page: Page, desk: Desk): Promise<void> {
  const taxi = services.find(({ name }) => name === 'taxi')
  await taxi?.startWork(page, desk)
  await taxi?.request(desk)
  await taxi?.accept(page)
  await arrive(page)
}

/** Brings a taxi trip to the moment when the rider is aboard and the phone records the road. */
export async function setOutWithRider(page: Page, desk: Desk): Promise<void> {
  await meetRider(page, desk)
  await setOut(page)
  const aboard = Date.now()
  await expect.poll(async () => (await reportsAt(desk)).at(-1)?.time).toBeGreaterThan(aboard)
}

/** Ends the trip, and checks that the whole road is charged, not the straight line. */
export async function expectWholeRoad(page: Page): Promise<void> {
  let ended = { distance: 0, dropoff_latitude: 0 }
  page.on('request', request => {
    if (request.url().includes('/trip/end')) ended = request.postDataJSON()
  })
  await complete(page)
  const { distance, dropoff_latitude } = ended
  const [from, to] = [pointAt(departure), pointAt(destination)]
  expect(road.distance - Math.hypot(to[0] - from[0], to[1] - from[1])).toBeGreaterThan(100)
  expect(Math.abs(distance * 1000 - road.distance)).toBeLessThan(20)
  expect(dropoff_latitude).toBe(destination.latitude)
}
