import type { Page } from 'playwright'
import { corner } from '../backend/town/streets'
import { placeAt } from '../backend/town/town'
import { handOver, proveByPhoto } from './deliverySteps'
import { type Desk, expect, journey } from './journey'
import { parcel, services } from './services'
import { button, expectTold } from './steps'

/** The exit of the garage, some two hundred metres from where the jobs end. */
const exit = placeAt(corner(0, -2))

/** Drives out of the garage, and waits until the phone has told the server so. */
async function driveOut(desk: Desk): Promise<void> {
  await desk.do('drive', { points: `${exit.latitude},${exit.longitude}`, speed: '100' })
  await expect.poll(async () => (await desk.driver('ready')).place?.latitude).toBeCloseTo(exit.latitude, 4)
}

type End = { dropoff_location: string }

/** Collects what each call that ends a job charges for. */
function followEnds(page: Page, path: RegExp): End[] {
  const ends: End[] = []
  page.on('request', request => {
    if (!path.test(request.url()) || request.method() === 'GET') return
    const { image_url, ...measured } = request.postDataJSON()
    ends.push(measured)
  })
  return ends
}

for (const service of services.filter(({ name }) => name !== 'food')) {
  const { name, paths, shows } = service

  journey(
    `${name}: the way out of a dead spot is not charged if the driver has ended the job in it`,
    async ({ page, desk }) => {
      const ends = followEnds(page, paths.end)
      await service.startWork(page, desk)
      await service.request(desk)
      await service.accept(page)
      await service.pickUp(page, desk)
      await service.drive(desk)
      await page.route(paths.end, route => route.abort())
      await service.askToEnd(page, desk)
      await expect.poll(() => ends).toHaveLength(1)
      await expect(shows.underWay(page)).toBeEnabled()
      await driveOut(desk)
      await page.unrouteAll()
      await page.reload()
      await service.end(page, desk)
      expect(ends).toHaveLength(2)
      const [first, again] = ends
      // The address may come too late for the first press, which then sends the coordinates. The second press asks
      // again.
      const isNamed = /[a-z]/i.test(String(first?.dropoff_location))
      expect(again).toEqual(isNamed ? first : { ...first, dropoff_location: again?.dropoff_location })
    },
  )
}

journey('a photo whose upload breaks off is reported, and sent at the next try', async ({ page, desk }) => {
  await parcel.startWork(page, desk)
  await parcel.request(desk)
  await parcel.accept(page)
  await button(page, 'ARRIVED').click()
  let breakOff = () => {}
  await page.route('**/store/*/**', route => {
    breakOff = () => route.abort('timedout')
  })
  await button(page, 'PARCEL RECEIVED').click()
  await proveByPhoto(page)
  await expect(page.getByText('Sending the photo')).toBeVisible()
  breakOff()
  await expectTold(page, 'Something went wrong')
  await expect(page.getByRole('dialog')).toBeHidden()
  await page.unrouteAll()
  await button(page, 'PARCEL RECEIVED').click()
  await handOver(page)
  await expect(parcel.shows.underWay(page)).toBeVisible()
})
