/*
 * Describes the rental service as one object of steps, locators, paths and event names, the set
 * that a journey shared by several services works with. Most steps are handed on from the taxi
 * steps, because the screens after acceptance have the same buttons. What differs is how the desk
 * makes a request, the title of the popup, the price and the addresses of the calls.
 */
import type { Page } from 'playwright'
import { SERVICE } from '../backend/core/services'
import type { Desk } from './journey'
import { button } from './steps'
import * as taxi from './taxiSteps'

/** The row of the rental in the table of services. Its screens have the same buttons as the taxi's. */
export const rental = {
  name: 'rental' as const,
  // The desk sets the driver's services first, so that he already offers rentals when the taxi
  // steps take him to work.
  async startWork(page: Page, desk: Desk) {
    await desk.do('driver', { services: String(SERVICE.rental) })
    await taxi.startWork(page, desk)
  },
  request: (desk: Desk) => desk.do('rental-request', taxi.shortTrip),
  assign: (desk: Desk) => desk.do('rental-request', { ...taxi.shortTrip, accepted: 'Y' }),
  accept: taxi.accept,
  // Two taxi steps in one: a rental has to be reported as arrived before the driver can set out.
  async pickUp(page: Page) {
    await taxi.arrive(page)
    await taxi.setOut(page)
  },
  drive: (desk: Desk) => taxi.driveTo(desk, 'Central Station', 'Dove Street'),
  end: taxi.complete,
  askToEnd: taxi.askToEnd,
  addToll: taxi.addToll,
  expectJobs: taxi.expectTrips,
  shows: {
    popup: (page: Page) => page.getByRole('heading', { name: 'New Rental Request' }),
    acceptButton: (page: Page) => button(page, 'ACCEPT'),
    accepted: (page: Page) => button(page, 'ARRIVED'),
    underWay: (page: Page) => button(page, 'COMPLETE'),
    fare: (page: Page) => page.getByRole('group', { name: 'Fare' }),
    doneButton: (page: Page) => button(page, 'RATE RIDER'),
  },
  // The price of an hour and 0.4 kilometres. Without the road it would be 20.00.
  fullFare: /USD (20\.[6-9]|21\.[0-2])\d/,
  paths: {
    job: /\/v3\.2\/rental\/\d+(\?|$)/,
    end: /\/rental\/end/,
    tolls: /\/rental\/tolls/,
    road: /\/rental\/trip_image/,
  },
  events: { request: 'RTonNewRequest', cancellation: 'RTonUserCancel' },
  requestBody: (trip_id: unknown, address: unknown) => ({
    trip: { trip_id, locations: { pickup_location: { address } } },
  }),
  idField: 'trip_id',
}
