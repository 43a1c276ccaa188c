import { routeBetween } from '../town/directions.ts'
import { findPlace } from '../town/places.ts'
import { abroad, type Place, placeAt, pointAt, town } from '../town/town.ts'
import { townPlaces } from '../town/townPlaces.ts'
import type { DeskAction } from './DeskAction.ts'
import { plain, problem } from './http.ts'
import type { Route } from './Route.ts'
import type { World } from './World.ts'
import { perWorld } from './World.ts'

type Car = {
  /** The road from the place at which the car was last sent off. */
  path: Place[]
  /** In metres a second. */
  speed: number
  /** When the car left, in milliseconds since 1970. */
  left: number
}

/** Metres by which a phone in the open may be wrong. */
const GOOD = 5

/** The phone lies in the car. The car's position follows from the road, the speed and the clock. */
export const phoneIn = perWorld(() => ({
  car: { path: [town], speed: 0, left: 0 } as Car,
  isLocated: true,
  isFeigned: false,
  /** By how many metres the phone's positions may be wrong: hundreds under a roof. */
  accuracy: GOOD,
  /** The car as it stands outside the region, if the driver who works there was the last to sign in. */
  leftAbroad: undefined as Car | undefined,
}))

/** Where the car is now. */
export function positionOf({ path, speed, left }: Car, now = Date.now()): Place & { speed: number } {
  let metres = (speed * (now - left)) / 1000
  for (const [index, place] of path.entries()) {
    const next = path[index + 1]
    if (!next) break
    const [from, to] = [pointAt(place), pointAt(next)]
    const length = Math.hypot(to[0] - from[0], to[1] - from[1])
    if (metres < length) {
      const share = metres / length
      const point = [from[0] + share * (to[0] - from[0]), from[1] + share * (to[1] - from[1])] as const
      return { ...placeAt(point), speed }
    }
    metres -= length
  }
  return { ...(path.at(-1) ?? town), speed: 0 }
}

/** Where the phone takes itself to be: the car's place, or half as far from it as the phone may be wrong. */
function readingOf({ car, accuracy }: { car: Car; accuracy: number }) {
  const { speed, ...place } = positionOf(car)
  const [east, north] = pointAt(place)
  const error = accuracy > GOOD ? accuracy / 2 : 0
  return { ...(error ? placeAt([east, north + error]) : place), speed, accuracy }
}

/** Sends the car along the streets, through the places in their order. */
export function drive(world: World, places: Place[], speed: number): void {
  const phone = phoneIn(world)
  const goal = places.at(-1)
  if (!goal) return
  const path = routeBetween(positionOf(phone.car), goal, places.slice(0, -1))
  phone.car = { path, speed, left: Date.now() }
}

export function jump(world: World, place: Place): void {
  const phone = phoneIn(world)
  phone.car = { path: [place], speed: 0, left: 0 }
}

export const stop = (world: World): void => jump(world, positionOf(phoneIn(world).car))

const BEYOND = 'beyond the region'
const names = townPlaces.map(({ name }) => name)

/** The places from the desk's form: either points as "latitude,longitude|…", or the name of a place. */
function placesIn({ to = '', points = '' }: Record<string, string>): Place[] {
  if (!points) return [to === BEYOND ? abroad : (findPlace(to) ?? town)]
  return points.split('|').map(point => {
    const [latitude = Number.NaN, longitude = Number.NaN] = point.split(',').map(Number)
    if (Number.isNaN(latitude + longitude)) throw new Error(`"${point}" is no place`)
    return { latitude, longitude }
  })
}

const labels = { points: 'or along lat,lng|lat,lng', speed: 'km/h' }

export const carActions: DeskAction[] = [
  {
    name: 'drive',
    label: 'Drive the car',
    fields: () => ({ to: 'Central Station', points: '', speed: 50 }),
    labels,
    choices: { to: names },
    run(world, fields) {
      drive(world, placesIn(fields), Number(fields.speed) / 3.6)
      return phoneIn(world).car.path
    },
  },
  {
    name: 'jump',
    label: 'Put the car somewhere else',
    fields: () => ({ to: BEYOND, points: '' }),
    labels,
    choices: { to: [BEYOND, ...names] },
    run(world, fields) {
      const place = placesIn(fields).at(-1) ?? town
      jump(world, place)
      return place
    },
  },
  {
    name: 'positioning',
    label: "Set the phone's position service",
    fields: world => ({
      on: phoneIn(world).isLocated ? 'Y' : 'N',
      feigned: phoneIn(world).isFeigned ? 'Y' : 'N',
      accuracy: phoneIn(world).accuracy,
    }),
    labels: { accuracy: 'metres by which it may be wrong' },
    run(world, { on, feigned, accuracy }) {
      const phone = phoneIn(world)
      phone.isLocated = on === 'Y'
      phone.isFeigned = feigned === 'Y'
      phone.accuracy = Number(accuracy) || GOOD
    },
  },
]

export const carRoutes: Route[] = [
  {
    method: 'GET',
    for: 'anyone',
    path: 'simulated_position',
    // This call comes every second, and would fill the desk's log.
    writesLog: true,
    answer(world) {
      const phone = phoneIn(world)
      if (!phone.isLocated) return problem(503, 'The position service is switched off')
      return plain({ ...readingOf(phone), isMock: phone.isFeigned })
    },
  },
]
