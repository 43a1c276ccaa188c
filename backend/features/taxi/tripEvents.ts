import { sendToInbox } from '../../core/broker.ts'
import { positionOf } from '../../core/car.ts'
import type { Driver } from '../../core/drivers.ts'
import type { World } from '../../core/World.ts'
import { type Place, pointAt } from '../../town/town.ts'
import { townPlaces } from '../../town/townPlaces.ts'
import { type Booking, book, requestOf, type Trip } from './trips.ts'

/** Writes to the driver's inbox what concerns one of his trips. */
export const tell = (world: World, { driver, record }: Trip, event: string, body: object) =>
  sendToInbox(world, String(driver.user.id), event, { trip_id: record.id, ...body }, String(record.id))

const metresBetween = (a: Place, b: Place) => {
  const [[x, y], [east, north]] = [pointAt(a), pointAt(b)]
  return Math.hypot(east - x, north - y)
}

/** Metres. A trip that a newcomer drives to its end shall not be long. */
const WALK = 150
const SHORTEST = 500
const LONGEST = 1000

/** A trip that begins near the car; each time another one. */
function someWay(world: World): Pick<Booking, 'pickup' | 'dropoff'> {
  const car = positionOf(world.phone.car)
  const nearest = townPlaces
    .map(place => ({ place, metres: metresBetween(place, car) }))
    .filter(({ metres }) => metres > WALK)
    .sort((a, b) => a.metres - b.metres)
    .map(({ place }) => place)
  const turn = world.trips.size
  const pickup = nearest[turn % 3] ?? car
  const goals = townPlaces.filter(place => {
    const metres = metresBetween(place, pickup)
    return metres > SHORTEST && metres < LONGEST
  })
  return { pickup, dropoff: goals[turn % goals.length] ?? car }
}

export type Wishes = Partial<Booking>

/** Lets a rider ask for this driver. What he does not say is as usual. */
export async function offer(world: World, driver: Driver, wishes: Wishes = {}, event = 'onNewRequest') {
  const rider = world.riders[world.trips.size % world.riders.length]
  if (!rider) throw new Error('Nobody rides')
  const trip = book(world, driver, {
    rider,
    payment: 'cash',
    price: 'distance and time',
    ...someWay(world),
    stops: [],
    passengers: 1,
    luggage: 0,
    notes: '',
    isScheduled: false,
    isAccepted: false,
    timeOut: 30,
    promo: 0,
    tip: 0,
    ...wishes,
  })
  await tell(world, trip, event, requestOf(trip))
  return trip
}
