/*
 * Keeps the lines in which drivers wait at two places, and answers the calls that list, enter,
 * number and leave them. Apart from the list, a call first passes through forQueue, which finds
 * the queue and checks the company and the vehicle type. The lines share one map per world, whose
 * insertion order is the order of waiting, so a driver stands in one queue at most and his number
 * is counted afresh on each call.
 */
import { liveIn } from '../../core/broker.ts'
import { companyIn } from '../../core/company.ts'
import type { Driver } from '../../core/drivers.ts'
import { type ApiRequest, problem, refusal, success } from '../../core/http.ts'
import type { Route } from '../../core/Route.ts'
import type { World } from '../../core/World.ts'
import { perWorld } from '../../core/World.ts'
import { findPlace } from '../../town/places.ts'
import { pointAt, squareAround, town } from '../../town/town.ts'

const ANY_VEHICLE = -1

const queueAt = (id: number, title: string, metres: number, vehicleType: number) => ({
  id,
  title,
  place: findPlace(title) ?? town,
  /** How far the area reaches from there in each direction, in metres. */
  metres,
  vehicleType,
})

type Queue = ReturnType<typeof queueAt>

/** Where drivers wait in line for requests. */
const queues = [queueAt(1, 'Central Station', 130, 1), queueAt(2, 'Lark Island Airport', 250, ANY_VEHICLE)]

/** The queue in which each driver waits. The one who came first is first. */
const queuesIn = perWorld(() => new Map<Driver, Queue>())

/** In metres. A car may have driven this far since its last report. */
const SINCE_REPORT = 150

/**
 * Compares the last reported position with a square around the place, widened by SINCE_REPORT. For
 * Central Station the limit is 130 + 150 = 280, so 279 metres east and 279 north still counts,
 * while 280 in either direction does not. A driver without a report is taken to be there.
 */
function isThere(world: World, { user }: Driver, { place, metres }: Queue): boolean {
  const live = liveIn(world)
  const report = live.positions.get(String(user.id))
  if (!report) return true
  const [east, north] = pointAt({ latitude: report.lat, longitude: report.long })
  const [x, y] = pointAt(place)
  return Math.max(Math.abs(east - x), Math.abs(north - y)) < metres + SINCE_REPORT
}

/** The driver's number in the queue, or 0 if he is not in it. */
function numberIn(world: World, driver: Driver, queue: Queue): number {
  // indexOf gives -1 for a driver who is not in this line, which becomes 0; the first one waiting
  // gets 0 + 1 = 1.
  const line = [...queuesIn(world)].filter(([, each]) => each === queue).map(([each]) => each)
  return line.indexOf(driver) + 1
}

export const queueOf = (world: World, driver: Driver) => queuesIn(world).get(driver)

type Answer = (world: World, driver: Driver, queue: Queue) => ReturnType<typeof success>

const forQueue =
  (answer: Answer) =>
  (world: World, { params }: ApiRequest, driver: Driver) => {
    // Both sides are compared as text, so an id matches whether the call carries it as a number or
    // as a string.
    const queue = queues.find(({ id }) => String(id) === String(params.queue_id))
    if (!queue || String(params.company_id) !== companyIn(world).id)
      return problem(404, 'There is no such queue')
    const types = [queue.vehicleType, ANY_VEHICLE]
    if (!types.includes(Number(params.vehicle_type_id))) return refusal('This queue is for other vehicles')
    return answer(world, driver, queue)
  }

const needs = ['queue_id', 'driver_id', 'company_id', 'vehicle_type_id']

export const queueRoutes: Route[] = [
  {
    method: 'GET',
    path: 'v3.2/queue/list',
    needs: ['driver_id', 'vehicle_type_id', 'company_id'],
    answer: (_, { params }) =>
      success({
        queue_list: queues
          .filter(({ vehicleType }) => [ANY_VEHICLE, Number(params.vehicle_type_id)].includes(vehicleType))
          .map(({ id, title, place, metres, vehicleType }) => ({
            queue_id: id,
            title,
            vehicle_type_id: vehicleType,
            geofence: squareAround(place, metres),
          })),
      }),
  },
  {
    method: 'POST',
    path: 'v3.2/queue/enter',
    needs,
    answer: forQueue((world, driver, queue) => {
      if (driver.work.online.length === 0) return refusal('You are offline')
      if (!isThere(world, driver, queue)) return refusal(`You are not at ${queue.title}`)
      if (queuesIn(world).get(driver) !== queue) {
        // Setting a known key of a Map keeps its old position, so the driver is deleted first to
        // join the end of the new line. Entering the same queue again skips both steps and keeps
        // his place.
        queuesIn(world).delete(driver)
        queuesIn(world).set(driver, queue)
      }
      return success({ sequance_number: numberIn(world, driver, queue) })
    }),
  },
  {
    method: 'GET',
    path: 'v3.2/queue/number',
    needs,
    answer: forQueue((world, driver, queue) => success({ sequance_number: numberIn(world, driver, queue) })),
  },
  {
    method: 'POST',
    path: 'v3.2/queue/leave',
    needs,
    answer: forQueue((world, driver, queue) => {
      // The driver may already be in another queue.
      if (queuesIn(world).get(driver) === queue) queuesIn(world).delete(driver)
      return success({ queue_id: queue.id })
    }),
  },
]
