/*
 * Checks what a driver's app concludes when the reply to a step, an acceptance or a completion is
 * lost. `hears` fakes a server that leaves writes unanswered but answers reads, so that only a
 * look at the job can settle the call. The tables run the same checks over several services, first
 * for success, then for an acceptance lost to another driver, and last for a server that is silent
 * altogether. All waiting happens on a fake clock.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { refused } from '#/testing/answerByPath'
import { startSession } from '#/testing/session'
import { keepSilent } from '#/testing/stubServer'
import { CargoTripApi } from './CargoTripApi'
import { DriverHomeApi } from './DriverHomeApi'
import { FoodDeliveryApi } from './FoodDeliveryApi'
import { ParcelTripApi } from './ParcelTripApi'
import { rentalTripApi } from './rentalTripApi'
import { tripApi } from './tripApi'

type Done = (result: unknown) => void

/**
 * Job 3 and driver 7, who is also the user of the session. Where a record names driver 8, someone
 * else has the job.
 */
const step = { _path: 3, driver_id: 7 }
/**
 * Leaves out the job's id, because each service names it differently. The cases add `trip_id`,
 * `parcel_id` and so on.
 */
const end = {
  driver_id: 7,
  distance: '1.00',
  dropoff_location: 'Quay',
  dropoff_latitude: 1,
  dropoff_longitude: 2,
}
/**
 * The cast lets an empty request through, since the outcome depends only on what the fake server
 * shows.
 */
const start = {} as Parameters<typeof DriverHomeApi.streetPickupAPI>[0]

beforeEach(() => {
  vi.useFakeTimers()
  startSession({ user: { id: 7 }, token: 'Bearer 7' })
})
afterEach(() => {
  vi.useRealTimers()
  // Takes the fake `fetch` away again, so that the next test does not inherit its answers.
  vi.restoreAllMocks()
})

/** Sends a request to a server that answers only reads. Resolves with whether the caller is soon told of a success. */
async function hears(ask: (onDone: Done) => unknown, answer: object): Promise<boolean> {
  vi.spyOn(window, 'fetch').mockImplementation(async (_address, init) => {
    // A promise that never settles stands for the lost reply.
    if (init?.method !== 'GET') return new Promise(() => {})
    // An answer with an `error_code` is wrapped as a refusal with status 0, any other as data with
    // status 1.
    const text = JSON.stringify(
      'error_code' in answer ? { status: 0, ...answer } : { status: 1, data: answer },
    )
    // The browser reads a body in its own time, which does not stand still with the test's clock.
    return Object.assign(new Response(), { text: async () => text })
  })
  const onDone = vi.fn()
  ask(onDone)
  // Stays well below the 20 seconds after which a call is given up, so a success heard by now
  // comes from a look. The async variant also lets pending promises run between timers.
  await vi.advanceTimersByTimeAsync(4000)
  // Exactly one call counts, so a success reported twice fails the test too.
  return onDone.mock.calls.length === 1
}

test.each<[name: string, ask: (onDone: Done) => unknown, done: object, notDone: object]>([
  [
    'accept of a trip',
    onDone => tripApi.updateTripStatus({ ...step, trip_status: 3 }, onDone),
    { trip: { trip_status: '3', driver_id: '7' } },
    { trip: { trip_status: 3, driver_id: 8 } },
  ],
  [
    'step of a rental',
    onDone => rentalTripApi.updateTripStatus({ ...step, trip_status: 9 }, onDone),
    { trip: { status: 9, driver_id: 7 } },
    { trip: { status: 4, driver_id: 7 } },
  ],
  [
    'step of an order',
    onDone => FoodDeliveryApi.updateTripStatus({ ...step, delivery_status: 6 }, onDone),
    { order: { delivery_status: 6, partner_id: 7 } },
    refused(2002),
  ],
  [
    'return of a parcel',
    onDone => ParcelTripApi.completeTrip({ ...end, parcel_id: 3 }, onDone),
    { parcel: { parcel_status: 18 } },
    { parcel: { parcel_status: 16 } },
  ],
  [
    'end of a trip that the server shows no more',
    onDone => tripApi.completeTrip({ ...end, trip_id: 3 }, onDone),
    refused(2003),
    refused(2002),
  ],
  [
    'confirmation of a booking',
    onDone => tripApi.acceptScheduleApi(step, onDone),
    { id: '3', type: '1' },
    { id: 4, type: 1 },
  ],
  [
    'start of a street pickup',
    onDone => DriverHomeApi.streetPickupAPI(start, onDone),
    { id: 5, type: 1, trip: { trip_status: 5 } },
    // The trip before this one.
    { id: 4, type: 1, trip: { trip_status: 8 } },
  ],
])(
  'without a reply, the %s counts as a success as soon as the server shows it as done',
  async (_name, ask, done, notDone) => {
    // Each call of `hears` sends a new request with its own callback, so whatever becomes of this
    // first one cannot count for the second.
    expect(await hears(ask, notDone)).toBe(false)
    expect(await hears(ask, done)).toBe(true)
  },
)

// `accepted` is the status that the accept asks for and `refusal` the status of a refused job, 3
// and 11 for a trip but 4 and 3 for an order. `job` builds the record with the field names of its
// service.
test.each<
  [
    name: string,
    accepted: number,
    refusal: number,
    accept: (onDone: Done, onFailed: Done) => unknown,
    job: (status: number, driver: number) => object,
  ]
>([
  [
    'trip',
    3,
    11,
    (...ends) => tripApi.updateTripStatus({ ...step, trip_status: 3 }, ...ends),
    (trip_status, driver_id) => ({ trip: { trip_status, driver_id } }),
  ],
  [
    'order',
    4,
    3,
    (...ends) => FoodDeliveryApi.updateTripStatus({ ...step, delivery_status: 4 }, ...ends),
    (delivery_status, partner_id) => ({ order: { delivery_status, partner_id } }),
  ],
])(
  'without a reply, an accept has failed as soon as the server says that another driver has the %s',
  async (_, accepted, refusal, accept, job) => {
    async function refusalAfter(record: object) {
      const onFailed = vi.fn()
      expect(await hears(onDone => accept(onDone, onFailed), record)).toBe(false)
      // The second argument of the failure callback is the error code. Undefined means that no
      // failure was reported, so the call is still open after the 4 seconds.
      return onFailed.mock.lastCall?.[1]
    }
    // A job that another driver has given back is open again, but may still name him.
    expect(await refusalAfter(job(1, 8))).toBe(undefined)
    // The status fits, but no driver is named, so it is not known who has the job.
    expect(await refusalAfter(job(accepted, 0))).toBe(undefined)
    // Status 4 with driver 8 shows the job in other hands, for the trip as for the order.
    expect(await refusalAfter(job(4, 8))).toBe(2004)
    // No driver was found.
    expect(await refusalAfter(job(2, 0))).toBe(2002)
    // The driver may have refused the job before it was offered to him again.
    expect(await refusalAfter(job(refusal, 7))).toBe(undefined)
    // These two codes from the read itself reach the caller unchanged.
    expect(await refusalAfter(refused(2004))).toBe(2004)
    expect(await refusalAfter(refused(2002))).toBe(2002)
    // Until the accept has arrived, the server may refuse to show the driver the job.
    expect(await refusalAfter(refused(4001))).toBe(undefined)
  },
)

/**
 * Completing an order takes two distances, for the pickup and for the delivery.
 */
const place = { ...end, delivery_distance: '1.00', pickup_distance: '1.00' }

test.each<[name: string, ask: (onDone: Done, onFailed: Done) => unknown]>([
  ['step of a trip', (...ends) => tripApi.updateTripStatus({ ...step, trip_status: 9 }, ...ends)],
  ['step of a rental', (...ends) => rentalTripApi.updateTripStatus({ ...step, trip_status: 9 }, ...ends)],
  ['step of a parcel', (...ends) => ParcelTripApi.updateTripStatus({ ...step, parcel_status: 9 }, ...ends)],
  ['step of a load', (...ends) => CargoTripApi.updateTripStatus({ ...step, cargo_status: 9 }, ...ends)],
  [
    'step of an order',
    (...ends) => FoodDeliveryApi.updateTripStatus({ ...step, delivery_status: 6 }, ...ends),
  ],
  ['end of a trip', (...ends) => tripApi.completeTrip({ ...end, trip_id: 3 }, ...ends)],
  [
    'end of a rental',
    (...ends) => rentalTripApi.completeTrip({ ...end, trip_id: 3, trip_path: '' }, ...ends),
  ],
  ['end of a parcel', (...ends) => ParcelTripApi.completeTrip({ ...end, parcel_id: 3 }, ...ends)],
  ['end of a load', (...ends) => CargoTripApi.completeTrip({ ...end, cargo_id: 3 }, ...ends)],
  ['end of an order', (...ends) => FoodDeliveryApi.completeTrip({ ...place, delivery_trip_id: 3 }, ...ends)],
])('if the server answers nothing at all, the driver can repeat the %s after 20 seconds', async (_, ask) => {
  // Here reads get no answer either, so no look can settle the call and only the time limit ends
  // it.
  keepSilent()
  const onFailed = vi.fn()
  ask(vi.fn(), onFailed)
  await vi.advanceTimersByTimeAsync(19_000)
  expect(onFailed).not.toHaveBeenCalled()
  // Brings the clock to exactly 20 seconds. With the check at 19, this pins the limit to the last
  // second.
  await vi.advanceTimersByTimeAsync(1000)
  // Once only, even though both the call and its looks go unanswered.
  expect(onFailed).toHaveBeenCalledOnce()
})
