import type { Locator, Page } from 'playwright'
import { SERVICE, type ServiceName } from '../backend/core/services'
import { confirmCash, proveByPhoto } from './deliverySteps'
import { foodService } from './foodSteps'
import { type Desk, expect } from './journey'
import { rental } from './rentalSteps'
import { button } from './steps'
import * as taxi from './taxiSteps'

/** What a journey needs to know of a service to take a driver through one of its jobs. */
export type Service = {
  name: ServiceName
  /** Signs the driver in and puts him online for this service. */
  startWork(page: Page, desk: Desk): Promise<void>
  /** Has a short cash job offered to him. */
  request(desk: Desk): Promise<unknown>
  /** Gives him such a job without asking. */
  assign(desk: Desk): Promise<unknown>
  /** Answers the popup, and waits for the job's screen. */
  accept(page: Page): Promise<void>
  /** From the accepted job until the customer or the load is on board. */
  pickUp(page: Page, desk: Desk): Promise<void>
  /** Drives to the destination. */
  drive(desk: Desk): Promise<void>
  /** Ends the job, and waits for its end screen. */
  end(page: Page, desk: Desk): Promise<void>
  /** Does all that ends the job, and waits for nothing. */
  askToEnd(page: Page, desk: Desk): Promise<void>
  /** Leads from the home back to the running job. Absent where the application opens it by itself. */
  reopen?(page: Page): Promise<void>
  /**
   * Waits until the server knows the whole road of the first job. Only where the price is fixed and collected before
   * the end, so that no end screen holds an amount.
   */
  expectFullRoad?(desk: Desk): Promise<void>
  /** Types and confirms a toll. Absent where the service's screen takes none. */
  addToll?(page: Page, amount: string): Promise<void>
  /** Waits until the server has the driver's jobs in these states, the oldest first. */
  expectJobs(desk: Desk, ...states: (string | RegExp)[]): Promise<void>
  shows: {
    popup(page: Page): Locator
    acceptButton(page: Page): Locator
    /** Only while the job is accepted and the driver on his way to the pickup. */
    accepted(page: Page): Locator
    /** Only while he is on his way to the destination. */
    underWay(page: Page): Locator
    /** Holds the amount to collect. */
    fare(page: Page): Locator
    /** Leaves the end screen. */
    doneButton(page: Page): Locator
  }
  /** What `fare` says when the whole road was charged. */
  fullFare: RegExp
  /** `job` reads one job and changes its status, `road` takes the road that was driven. */
  paths: { job: RegExp; end: RegExp; tolls?: RegExp; road: RegExp }
  events: { request: string; cancellation: string }
  /** The body of a request, with these values for the job's id and for the address that its popup shows. */
  requestBody(id: unknown, address: unknown): object
  /** The field in which the service's events name their job. A dot leads into a record. */
  idField: string
}

type Delivery = Pick<Service, 'fullFare' | 'expectFullRoad'> & {
  word: 'parcel' | 'cargo'
  title: string
  /** Begins the names of its live events. */
  prefix: string
  /** What the courier does between the last press and the proof. */
  beforeProof?(page: Page): Promise<void>
}

/** The row of a parcel or of cargo. */
function delivery({ word, title, prefix, beforeProof, ...own }: Delivery): Service {
  const doneButton = (page: Page) => button(page, 'DELIVERED')
  async function askToEnd(page: Page): Promise<void> {
    await button(page, 'COMPLETE').click()
    await beforeProof?.(page)
    await proveByPhoto(page)
  }
  return {
    ...own,
    name: word,
    async startWork(page, desk) {
      await desk.do('driver', { services: String(SERVICE[word]) })
      await taxi.startWork(page, desk)
    },
    request: desk => desk.do(`${word}-request`, taxi.shortTrip),
    assign: desk => desk.do(`${word}-request`, { ...taxi.shortTrip, accepted: 'Y' }),
    accept: taxi.accept,
    async pickUp(page) {
      await button(page, 'ARRIVED').click()
      await button(page, `${word.toUpperCase()} RECEIVED`).click()
      await proveByPhoto(page)
      await expect(button(page, 'COMPLETE')).toBeVisible()
    },
    drive: desk => taxi.driveTo(desk, 'Central Station', 'Dove Street'),
    async end(page) {
      await askToEnd(page)
      await expect(doneButton(page)).toBeVisible()
    },
    askToEnd,
    addToll: taxi.addToll,
    expectJobs: taxi.expectTrips,
    shows: {
      popup: page => page.getByRole('heading', { name: `New ${title} Request` }),
      acceptButton: page => button(page, 'ACCEPT'),
      accepted: page => button(page, 'ARRIVED'),
      underWay: page => button(page, 'COMPLETE'),
      fare: page => page.getByRole('group', { name: 'Fare' }),
      doneButton,
    },
    paths: {
      job: new RegExp(`/v3\\.2/${word}/\\d+(\\?|$)`),
      end: new RegExp(`/${word}/end`),
      tolls: new RegExp(`/${word}/tolls`),
      road: new RegExp(`/${word}/trip_image`),
    },
    events: { request: `${prefix}onNewRequest`, cancellation: `${prefix}onUserCancel` },
    requestBody: (id, address) => ({
      [word]: { [`${word}_id`]: id, locations: { pickup_location: { address } } },
    }),
    idField: `${word}_id`,
  }
}

export const parcel = delivery({
  word: 'parcel',
  title: 'Parcel',
  prefix: 'DL',
  beforeProof: confirmCash,
  expectFullRoad: desk =>
    expect.poll(async () => Number((await desk.panel('Jobs'))?.at(-1)?.[6])).toBeGreaterThan(0.3),
  // The courier collects the estimated price, whatever the road.
  fullFare: /USD 5\.10/,
})

export const cargo = delivery({
  word: 'cargo',
  title: 'Cargo',
  prefix: 'CR',
  // Without the road it would be 12.50.
  fullFare: /USD 13\.[0-7]\d/,
})

/** One row for each service. Journeys that must hold for every service run over all rows. */
export const services: Service[] = Object.values({
  rental,
  taxi: {
    name: 'taxi',
    startWork: taxi.startWork,
    request: desk => desk.do('request', taxi.shortTrip),
    assign: desk => desk.do('request', { ...taxi.shortTrip, accepted: 'Y' }),
    accept: taxi.accept,
    async pickUp(page) {
      await taxi.arrive(page)
      await taxi.setOut(page)
    },
    drive: desk => taxi.driveTo(desk, 'Central Station', 'Dove Street'),
    end: taxi.complete,
    askToEnd: taxi.askToEnd,
    addToll: taxi.addToll,
    expectJobs: taxi.expectTrips,
    shows: {
      popup: taxi.popup,
      acceptButton: page => button(page, 'ACCEPT'),
      accepted: page => button(page, 'ARRIVED'),
      underWay: page => button(page, 'COMPLETE'),
      fare: page => page.getByRole('list', { name: 'Fare' }),
      doneButton: page => button(page, 'RATE RIDER'),
    },
    fullFare: taxi.FULL_FARE,
    paths: {
      job: /\/trip\/\d+(\?|$)/,
      end: /\/trip\/end/,
      tolls: /\/trip\/tolls/,
      road: /\/trip\/trip_image/,
    },
    events: { request: 'onNewRequest', cancellation: 'onUserCancel' },
    requestBody: (trip_id, address) => ({ trip: { trip_id, locations: { pickup_location: { address } } } }),
    idField: 'trip_id',
  },
  food: foodService,
  parcel,
  cargo,
} satisfies Record<ServiceName, Service>)

/** Has a job offered to the driver, and takes him through it to its end screen. */
export async function doJob(service: Service, page: Page, desk: Desk): Promise<void> {
  await service.request(desk)
  await service.accept(page)
  await service.pickUp(page, desk)
  await service.drive(desk)
  await service.end(page, desk)
}
