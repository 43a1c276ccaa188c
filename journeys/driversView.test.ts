import type { Locator, Page } from 'playwright'
import { expect, journey } from './journey'
import { watchRoad } from './roadWatch'
import { services } from './services'

/** The screen is drawn and touched as on a driver's phone. */
async function becomeReal(page: Page): Promise<void> {
  await page.emulateMedia({ reducedMotion: 'no-preference' })
  // The steps say "click" in all journeys. This file has a process of its own.
  const locators: Locator = Object.getPrototypeOf(page.locator('body'))
  locators.click = locators.tap
}

journey.for(services)(
  'a driver sees his $name job calmly from end to end',
  async (service, { page, desk }) => {
    await becomeReal(page)
    await desk.do('map', { on: 'Y' })
    await service.startWork(page, desk)
    const road = await watchRoad(page)
    // This edition's taxi map keeps to the car. All others frame the road.
    const isFramed = service.name !== 'taxi'
    const expectCalm = async (leg: 'pickup' | 'destination') => {
      const { zooms, faults } = await road.next(isFramed ? leg : undefined)
      expect(faults).toEqual([])
      expect(zooms).toBeLessThanOrEqual(2)
    }

    await service.request(desk)
    await service.accept(page)
    await expectCalm('pickup')
    await service.pickUp(page, desk)
    await expectCalm('destination')
    await service.drive(desk)
    await expectCalm('destination')
    await service.end(page, desk)
    await expectCalm('pickup')
  },
)
