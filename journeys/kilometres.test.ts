import type { Page } from 'playwright'
import * as food from './foodSteps'
import { type Desk, expect, journey } from './journey'
import { cargo } from './services'
import { button } from './steps'
import * as taxi from './taxiSteps'

// Whatever the driver does in between, a customer pays for the road of his own job: half a kilometre each time.

const grocery = 'Green Basket Grocery'
const driveAway = (desk: Desk) => taxi.driveTo(desk, grocery, 'Umber Street')

const expectOwnRoad = (distance: unknown) => {
  expect(Number(distance)).toBeGreaterThan(0.35)
  expect(Number(distance)).toBeLessThan(0.65)
}

async function openLoad(page: Page, number: string): Promise<void> {
  await button(page, 'Back').click()
  await page.getByRole('article', { name: number }).getByRole('button').click()
}

journey('a load costs the same, though its driver serves others on the way', async ({ page, desk }) => {
  await cargo.startWork(page, desk)
  await desk.do('driver', { services: '1,9' })
  await cargo.request(desk)
  await cargo.accept(page)
  await cargo.pickUp(page, desk)

  await desk.do('request', { ...taxi.shortTrip, dropoff: grocery })
  await taxi.accept(page)
  await taxi.arrive(page)
  await taxi.setOut(page)
  await driveAway(desk)
  await taxi.complete(page)
  await button(page, 'RATE RIDER').click()
  await page.reload()
  await expect(cargo.shows.underWay(page)).toBeVisible()

  await desk.do('cargo-request', { ...taxi.shortTrip, pickup: grocery })
  await cargo.shows.acceptButton(page).click()
  await expect(cargo.shows.popup(page)).toBeHidden()
  await openLoad(page, '#5003')
  await expect(cargo.shows.accepted(page)).toBeVisible()
  // He stands at the second sender, and the phone has ended the page behind his navigation.
  await page.reload()
  await cargo.pickUp(page, desk)
  await openLoad(page, '#5001')
  await expect(cargo.shows.underWay(page)).toBeVisible()

  await cargo.drive(desk)
  await cargo.end(page, desk)
  await expect(cargo.shows.fare(page)).toContainText(cargo.fullFare)
  const rows = (await desk.panel('Jobs')) ?? []
  expectOwnRoad(rows.find(([number]) => number === 5001)?.[6])
})

journey('the second of two meals reports its own road', async ({ page, desk }) => {
  await food.startWork(page, desk)
  await food.order(desk, { dropoff: grocery })
  await food.accept(page)
  await food.pickUp(page, desk)
  await food.order(desk)
  await button(page, 'ACCEPT').click()
  await expect(food.popup(page)).toBeHidden()
  for (const number of [5002, 5001]) {
    await button(page, 'Back').click()
    await food.openFromList(page, number)
    if (number === 5001) continue
    await expect(food.pickupCard(page)).toBeVisible()
    await page.reload()
    await food.pickUp(page, desk, '5002')
  }
  await driveAway(desk)
  await food.collectAndComplete(page)
  await button(page, 'RATE').click()
  await expect(food.underWay(page)).toContainText('#5002')
  await food.foodService.drive(desk)
  await food.collectAndComplete(page)
  await expect(button(page, 'RATE')).toBeVisible()
  expectOwnRoad((await food.orderAtDesk(desk, 5002)).toCustomer)
})

journey('the way with a meal counts while its courier looks at his home', async ({ page, desk }) => {
  await food.startWork(page, desk)
  await food.order(desk)
  await food.accept(page)
  await food.pickUp(page, desk)
  await button(page, 'Back').click()
  await expect(food.row(page)).toBeVisible()
  await driveAway(desk)
  await food.foodService.drive(desk)
  await food.openFromList(page)
  await food.collectAndComplete(page)
  await expect(button(page, 'RATE')).toBeVisible()
  expect(Number((await food.orderAtDesk(desk)).toCustomer)).toBeGreaterThan(0.8)
})
