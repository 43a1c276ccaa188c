/*
 * Keeps each driver's current destination together with all that he has set, and lets him read,
 * set and remove it. Setting one replaces the current and adds to the list. Removing clears only
 * the current, so the list still serves for the daily limit.
 */
import type { Driver } from '../../core/drivers.ts'
import { refusal, success } from '../../core/http.ts'
import type { Route } from '../../core/Route.ts'
import { stateFor } from '../../core/World.ts'
import type { Place } from '../../town/town.ts'

type Destination = Place & { id: number; location: string; date: string; created_date: string }

/** How many times a day a driver can set a destination. A destination that he removes still counts. */
const EACH_DAY = 3

/**
 * Without current, no destination is set, and the GET route answers null.
 */
const destinationsOf = stateFor((_: Driver): { all: Destination[]; current?: Destination } => ({ all: [] }))

function remainingFor(driver: Driver): number {
  // The day begins at midnight in the server's time zone. With two destinations set since then,
  // one remains.
  const midnight = new Date().setHours(0, 0, 0, 0)
  const today = destinationsOf(driver).all.filter(({ created_date }) => Date.parse(created_date) >= midnight)
  return EACH_DAY - today.length
}

const path = 'v3.2/driver/destination'

/** The place towards which a driver wants requests. */
export const destinationRoutes: Route[] = [
  {
    method: 'GET',
    path: `${path}/:driver_id`,
    answer: (_world, _request, driver) =>
      success({ destination: destinationsOf(driver).current ?? null, remaining: remainingFor(driver) }),
  },
  {
    method: 'POST',
    path,
    needs: ['driver_id', 'latitude', 'longitude', 'location', 'service_type', 'date'],
    answer(_, { params }, driver) {
      if (remainingFor(driver) <= 0) return refusal('You can set no more destinations today')
      const own = destinationsOf(driver)
      // Nothing is taken out of the list, so its length plus one gives each driver the ids 1, 2, 3
      // without repeats.
      own.current = {
        id: own.all.length + 1,
        latitude: Number(params.latitude),
        longitude: Number(params.longitude),
        location: String(params.location),
        date: String(params.date),
        created_date: new Date().toISOString(),
      }
      own.all.push(own.current)
      return success(own.current)
    },
  },
  {
    method: 'DELETE',
    path,
    needs: ['destination_id'],
    answer(_, { params }, driver) {
      const own = destinationsOf(driver)
      // Both ids are compared as text, so 3 and "3" match. Only the current destination can be
      // removed: an older id is refused, as is a second removal of the same one.
      if (String(own.current?.id) !== String(params.destination_id)) return refusal('Not Found')
      own.current = undefined
      return success({ destination_id: params.destination_id })
    },
  },
]
