/*
 * Checks how jobs are offered, accepted, paid and driven, by running the backend's functions on a
 * fresh world for each case. A made-up service with its own codes shows that the shared job code
 * takes these from the service and not from the taxi. Tests about waiting or driving use fake
 * timers, so minutes pass at once; the timers are switched before anything is booked and put back
 * when the test ends.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { phoneIn, positionOf } from '../backend/core/car'
import { driverWithId } from '../backend/core/drivers'
import { success } from '../backend/core/http'
import { ridersIn } from '../backend/core/riders'
import { worldNamed } from '../backend/core/World'
import { balanceOf } from '../backend/core/wallets'
import { orderActions } from '../backend/features/food/orderActions'
import { bookOrder, foodService, KITCHEN } from '../backend/features/food/orders'
import { vendors } from '../backend/features/food/vendors'
import { ending, forJobOf, type JobAnswer, takeStep } from '../backend/jobs/answers'
import { autopilotWith } from '../backend/jobs/autopilot'
import { type Booking, isBusy, type Service, type Stage, statusFor, usualSteps } from '../backend/jobs/Job'
import { complete, ledgerOf } from '../backend/jobs/ledger'
import { awaitAnswer, book, bookingOf, metresBetween } from '../backend/jobs/offers'
import { findPlace } from '../backend/town/places'
import { type Place, town } from '../backend/town/town'
import { readBuildSettings } from '../scripts/buildSettings'

/** A service whose codes and names differ from the taxi's. */
const service: Service = {
  type: 7,
  idParams: ['order_id'],
  statusParam: 'state',
  stages: {
    1: 'offered',
    2: 'missed',
    3: 'refused',
    4: 'accepted',
    6: 'arrived',
    7: 'in progress',
    8: 'completed',
  },
  steps: usualSteps,
  events: { request: 'asked', cancelledByRider: 'dropped', cancelledByAdmin: 'stopped' },
  // The job's id goes out under the same name that idParams reads it from.
  naming: ({ id }) => ({ order_id: id }),
  requestOf: () => ({}),
}

const build = readBuildSettings('production')

const vendorPlace = vendors[0]?.place ?? town

/**
 * Books one job for driver 1 and returns a call that sends params to an answer as the app would,
 * with the id filled in. Another caller can be named to act on a job that is not his.
 */
function booked(wishes: Partial<Booking> = {}) {
  const world = worldNamed(crypto.randomUUID(), build)
  const driver = driverWithId(world, 1)
  const job = book(world, service, driver, bookingOf(world, wishes), {})
  const call = (answer: JobAnswer, params = {}, caller = driver) => {
    const request = {
      method: 'PUT',
      path: '',
      headers: {},
      body: '',
      params: { order_id: job.id, ...params },
    }
    return forJobOf(service, answer)(world, request, caller).body
  }
  return { world, driver, job, call }
}

test.each([
  ['cash', 0, 2],
  ['card', 9.9, 2],
  ['cash and wallet', 2, 0],
] as const)('a job paid by %s is booked once, however often it is ended', (payment, earned, riderHas) => {
  const { world, driver, call } = booked({ payment })
  const end = ending(job => {
    complete(world, job, { amount: 9.9, distance: 3 })
    return success()
  })
  // A job that is still on offer cannot be ended.
  expect(call(end)).toMatchObject({ status: 0 })
  // State 4 is sent twice on purpose: a repeated step is answered as done, as after a lost reply.
  for (const state of [4, 4, 6, 7]) expect(call(takeStep, { state })).toMatchObject({ status: 1 })
  // The second ending also reports success, and the single row in the ledger below shows that it
  // booked nothing.
  expect([call(end), call(end)]).toMatchObject([{ status: 1 }, { status: 1 }])

  expect(ledgerOf(world, driver, { services: [7] })).toMatchObject([{ amount: 9.9, distance: 3 }])
  expect(ledgerOf(world, driver, { services: [1] })).toEqual([])
  expect([balanceOf(driver), ridersIn(world)[0]?.balance]).toEqual([earned, riderHas])
})

// A direct offer has run out after a minute, while a broadcast can still be accepted then.
test.each([
  ['runs out', false, { error_code: 2002 }],
  ['waits in a list', true, { status: 1 }],
])('an offer is for one driver, and %s', (_, isBroadcast, answer) => {
  onTestFinished(() => void vi.useRealTimers())
  vi.useFakeTimers()
  const { world, driver, job, call } = booked({ isBroadcast })
  // The fake clock must already run here, or the waiting time would be real and advancing would
  // not end it.
  awaitAnswer(job)
  expect(call(takeStep, { state: 4 }, driverWithId(world, 2))).toMatchObject({ error_code: 2004 })
  // A direct offer occupies its driver while it waits; one in a list leaves him free.
  expect(isBusy(world, driver)).toBe(!isBroadcast)
  vi.advanceTimersByTime(60_000)
  expect(isBusy(world, driver)).toBe(false)
  expect(call(takeStep, { state: 4 })).toMatchObject(answer)
})

/** An order that was accepted before the autopilot was on. */
function orderUnderWay() {
  onTestFinished(() => void vi.useRealTimers())
  vi.useFakeTimers()
  const world = worldNamed(crypto.randomUUID(), build)
  const autopilot = (on: string) => autopilotWith([]).actions?.[0]?.run(world, { on })
  // The autopilot is off during the booking so that it does not handle the order itself. The
  // status is then set by hand, and switching it on must pick up work that it never saw begin.
  autopilot('N')
  const order = bookOrder(world, driverWithId(world, 1), bookingOf(world, { pickup: vendorPlace }))
  order.status = statusFor(foodService, 'accepted')
  autopilot('Y')
  return { world, order }
}

test('the car and the vendor set to work on an order that was accepted before the autopilot was on', () => {
  const { world, order } = orderUnderWay()
  vi.advanceTimersByTime(600_000)
  // The car stops at the street nearest to the vendor.
  expect(positionOf(phoneIn(world).car).longitude).toBeCloseTo(vendorPlace.longitude, 4)
  expect(order.details.vendor_status).toBe(KITCHEN.ready)
})

// Type 7 stands for the order and type 9 for the load; the two stages are those of that job and of
// the ride, and the last value names the place where the car must end up.
test.each([
  ['an order on its way goes before a ride that waits', 7, 'in progress', 'accepted', 'order'],
  ['a ride goes before an order that is not begun', 7, 'accepted', 'accepted', 'ride'],
  ['a passenger aboard goes before an order on its way', 7, 'in progress', 'in progress', 'ride'],
  ['a ride goes before a load on its way', 9, 'in progress', 'accepted', 'ride'],
] as const)('the car drives to the job that fills the screen: %s', (_, type, carried, ride, first) => {
  onTestFinished(() => void vi.useRealTimers())
  vi.useFakeTimers()
  const world = worldNamed(crypto.randomUUID(), build)
  const add = (type: number, stage: Stage, place: Place) => {
    const own = { ...service, type }
    const job = book(
      world,
      own,
      driverWithId(world, 1),
      bookingOf(world, { pickup: place, dropoff: place }),
      {},
    )
    job.status = statusFor(own, stage)
  }
  const places = { order: vendorPlace, ride: findPlace('Central Station') ?? town }
  add(type, carried, places.order)
  add(1, ride, places.ride)
  autopilotWith([]).actions?.[0]?.run(world, { on: 'Y' })
  vi.advanceTimersByTime(600_000)
  // The car stays on the streets and may stop short of the place itself, hence the margin.
  expect(metresBetween(positionOf(phoneIn(world).car), places[first])).toBeLessThan(100)
})

test.each(['cancels', 'does not answer in time'])('the car stops if the vendor %s', async vendor => {
  const { world, order } = orderUnderWay()
  const speed = () => positionOf(phoneIn(world).car).speed
  // It must be moving first, or a speed of 0 at the end would prove nothing.
  expect(speed()).toBeGreaterThan(0)
  const act = orderActions.find(({ name }) => name === 'food-vendor')
  // The action rejects because no app is connected to this world. The car has to stop all the
  // same, so the change may not depend on the message getting through.
  await expect(act?.run(world, { order: String(order.id), vendor })).rejects.toThrow('Nobody is connected')
  expect(speed()).toBe(0)
})
