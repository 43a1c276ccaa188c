/*
 * Plays one taxi trip on the driver's page from the request to the cash and the rating, while the
 * desk plays the rider and moves the car. The steps build on each other, as a step waits for the
 * button that a later one presses. Two calls are made to fail on the way, one for the trip and one
 * for its picture, and the trip must be completed all the same.
 */
import { expect, journey } from './journey'
import { button, expectTold } from './steps'
import {
  accept,
  addToll,
  arrive,
  complete,
  driveTo,
  expectTrips,
  fold,
  popup,
  setOut,
  shortTrip,
  startWork,
  unfold,
  waitUntilCounted,
} from './taxiSteps'
import { offlineButton } from './workSteps'

journey(
  'a driver takes a rider where he wants to go, and collects the cash',
  async ({ page, desk, deskPage }) => {
    await startWork(page, desk)
    await desk.do('request', { ...shortTrip, rider: 'Rosa', notes: 'Blue coat', tip: '2' })
    await expect(popup(page)).toBeVisible()
    await expect(page.getByText('Rider Has Completed 41 Trip(s)')).toBeVisible()
    await accept(page)

    await unfold(page)
    await expect(page.getByText('Blue coat')).toBeVisible()
    await button(page, 'CHAT').click()
    await page.getByLabel('Type Here').fill('Two minutes')
    await button(page, 'Send').click()
    await desk.do('chat', { text: 'I am at the door' })
    await expect(page.getByRole('log')).toContainText(/Two minutes.*I am at the door/)
    await expect(deskPage.getByText('1001 reads "Two minutes"')).toBeVisible()
    await button(page, 'Close').click()
    await fold(page)

    await arrive(page)
    await waitUntilCounted(page.getByRole('timer'), 1)
    // The press does not reach the server, but driver and rider set out all the same.
    await page.route(/trip\/5001/, route => route.abort())
    // Pressed directly, since setOut would also wait for COMPLETE while the call is blocked. The
    // button stays, and setOut presses it again later.
    await button(page, 'PICK UP').click()
    await driveTo(desk, 'Central Station', 'Dove Street')
    // Must come before setOut, or its press would be aborted as well.
    await page.unrouteAll()
    await setOut(page)
    // A fare of 3.80 to 4.89 without the toll becomes 5.30 to 6.39 with these 1.50, which is the
    // range checked below.
    await addToll(page, '1.50')
    await expectTold(page, 'Tolls added sucessfully')

    await page.route(/trip_image/, route => route.abort(), { times: 1 })
    await complete(page)
    const money = page.getByRole('list', { name: 'Fare' })
    // The price of the start, half a kilometre, the toll and a few minutes.
    await expect(money).toContainText(/Cash to CollectUSD (5\.[3-9]|6\.[0-3])\d/)
    await expect(page.getByText('You got a tip for this trip')).toBeVisible()
    await page.getByRole('radio', { name: '5' }).click()
    await button(page, 'RATE RIDER').click()
    await expect(offlineButton(page)).toBeVisible()
    // One pattern stands for exactly one trip, so a second one made by the repeated press would
    // fail here.
    await expectTrips(desk, 'completed')

    const way = deskPage.getByRole('region', { name: 'Jobs' }).getByRole('link', { name: 'picture' })
    // The property gives the full address even where the attribute is relative, and it is read
    // anew at each poll.
    const address = () => way.evaluate(link => (link as HTMLAnchorElement).href)
    const picture = async () => (await deskPage.request.get(await address())).text()
    // The points count in metres from the middle of the town. The first upload of the picture was lost.
    await expect.poll(picture).toMatch(/<polyline points="-?\d\d?,-?\d\d? /)
  },
)
