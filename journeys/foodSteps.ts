import type { Page } from 'playwright'
import { type Desk, expect } from './journey'
import { button } from './steps'
import * as taxi from './taxiSteps'

/** Puts the driver online as a courier who does nothing else. */
export async function startWork(page: Page, desk: Desk): Promise<void> {
  await desk.do('driver', { services: '7' })
  await taxi.startWork(page, desk)
}

const CUSTOMER = 'Central Station'

/** An order from a vendor next to where the car stands at first, for a customer some four hundred metres away. */
export const order = (desk: Desk, fields: Record<string, string> = {}) =>
  desk.do('food-request', { pickup: 'The Copper Pot', dropoff: CUSTOMER, seconds: '300', ...fields })

export const popup = (page: Page) => page.getByRole('heading', { name: 'New Delivery Request' })

export const pickupCard = (page: Page) => page.getByRole('button', { name: /^#.* Pickup / })

const deliveryCard = (page: Page) => page.getByRole('button', { name: /^#.* Deliver / })

/** The card of the delivery. It shows a distance only once the order is on board. */
export const underWay = (page: Page) => deliveryCard(page).filter({ hasText: /•.*•/ })

export const row = (page: Page, number: number | '' = '') =>
  // A notice of the order begins in the same way.
  page.getByRole('button', { name: new RegExp(`^#${number}`) }).and(page.locator(':not(.notice)'))

/** Opens the order with this number from the list, or else the first one. The home shows the list by itself. */
export const openFromList = (page: Page, number?: number): Promise<void> => row(page, number).first().click()

/**
 * Goes on with an order after a reload. The one that he has worked on opens by itself. After anything else that opens the
 * home, it is in its list.
 */
export async function reopen(page: Page, number: number | '' = ''): Promise<void> {
  const heading = page.getByRole('heading', { name: `Order #${number}` })
  const list = page.getByRole('tab', { name: 'My Order', selected: true })
  await expect(heading.or(list)).toBeVisible()
  if (await list.isVisible()) await openFromList(page, number || undefined)
}

export async function accept(page: Page): Promise<void> {
  await button(page, 'ACCEPT').click()
  await expect(pickupCard(page)).toBeVisible()
}

/** From the live order to the pickup screen of a driver who has arrived. */
export async function arrive(page: Page): Promise<void> {
  await pickupCard(page).click()
  await button(page, 'REACHED PICKUP LOCATION').click()
  await expect(button(page, 'COMPLETE PICKUP')).toBeDisabled()
}

/** Does all that takes the items of an order that is ready, or soon will be, and waits for nothing. */
export async function askForItems(page: Page): Promise<void> {
  await button(page, 'PROCEED TO CONFIRM').click()
  await button(page, 'OKAY').click()
  await button(page, 'COMPLETE PICKUP').click()
}

export async function takeItems(page: Page): Promise<void> {
  await askForItems(page)
  await expect(underWay(page)).toBeVisible()
}

export async function pickUp(page: Page, desk: Desk, number = 'the last'): Promise<void> {
  await desk.do('food-vendor', { order: number })
  await arrive(page)
  await takeItems(page)
}

export const openDelivery = (page: Page) => underWay(page).click()

export async function collectAndComplete(page: Page): Promise<void> {
  await openDelivery(page)
  await button(page, 'COLLECT CASH').click()
  await button(page, 'COMPLETE ORDER').click()
}

async function askToEnd(page: Page, desk: Desk): Promise<void> {
  await desk.do('jump', { to: CUSTOMER })
  await collectAndComplete(page)
}

/** What the desk's table says of an order. The distances are those that the phone has reported. */
export async function orderAtDesk(desk: Desk, number = 5001) {
  const rows = (await desk.panel('Orders')) ?? []
  const [, , , stage, , toVendor, toCustomer, stars] = rows.find(([id]) => id === number) ?? []
  return { stage, toVendor, toCustomer, stars }
}

/** The row of food in the table of services. */
export const foodService = {
  name: 'food' as const,
  startWork,
  request: (desk: Desk) => order(desk),
  assign: (desk: Desk) => order(desk, { accepted: 'Y' }),
  accept,
  pickUp,
  drive: (desk: Desk) => taxi.driveTo(desk, CUSTOMER, 'Dove Street'),
  askToEnd,
  async end(page: Page, desk: Desk) {
    await askToEnd(page, desk)
    await expect(button(page, 'RATE')).toBeVisible()
  },
  reopen: (page: Page) => reopen(page),
  expectFullRoad: (desk: Desk) =>
    expect.poll(async () => Number((await orderAtDesk(desk)).toCustomer)).toBeGreaterThan(0.3),
  expectJobs: taxi.expectTrips,
  shows: {
    popup,
    acceptButton: (page: Page) => button(page, 'ACCEPT'),
    accepted: pickupCard,
    underWay,
    // The amount stands over the line that says how it is paid. The popup of a further order has none there. The
    // driver's wallet may lie beneath, with amounts that look the same.
    fare: (page: Page) => page.getByText(/^USD /).and(page.locator(':has(+ *)')).filter({ visible: true }),
    doneButton: (page: Page) => button(page, 'RATE'),
  },
  // The items for 15.00, the tax, the packing, and the fee for the planned road.
  fullFare: /^USD 19\.\d\d$/,
  paths: { job: /\/delivery\/\d+(\?|$)/, end: /\/delivery\/deliver/, road: /\/delivery\/trip_image/ },
  events: { request: 'DELonOrder', cancellation: 'DELonUserCancel' },
  requestBody: (id: unknown, delivery_address: unknown) => ({
    id,
    details: { id, delivery_location_details: { delivery_address } },
  }),
  idField: 'details.id',
}
