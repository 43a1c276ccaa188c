import type { Driver } from '../core/drivers.ts'
import { success } from '../core/http.ts'
import type { Route } from '../core/Route.ts'
import type { World } from '../core/World.ts'
import { dayBefore } from './history.ts'
import { ledgerOf } from './ledger.ts'

/** The ratings that sample customers give. They are used in turn. */
const verdicts = [
  { rate: 4, review: '' },
  { rate: 5, review: 'Friendly, and right on time.' },
  { rate: 5, review: '' },
  { rate: 3, review: 'He took the long way round, though I had told him of the shorter one by the river.' },
  { rate: 5, review: 'A clean car and a calm driver.' },
]

/** In days. The whole list is sent at once, so it does not go back any further. */
const RATED_DAYS = 7

/** The ratings of a service, the newest first. Each job that was completed lately has one. */
const ratingsOf = (world: World, driver: Driver, service: unknown) =>
  ledgerOf(world, driver, { services: [Number(service)], since: Number(dayBefore(world, RATED_DAYS)) })
    .flatMap(({ job }) => verdicts[job.id % verdicts.length] ?? [])
    .toReversed()

/** The average rating, which is the same at the home and in the list of ratings. */
export function ratingOf(world: World, driver: Driver, service: unknown) {
  const ratings = ratingsOf(world, driver, service)
  const stars = ratings.reduce((sum, { rate }) => sum + rate, 0)
  return {
    avg_rating: Number((stars / ratings.length || 0).toFixed(2)),
    total_ratings: ratings.length,
  }
}

const ask = { method: 'GET', needs: ['driver_id', 'service_type'] } as const

/** How the customers have rated a driver. */
export const driverRatingRoutes: Route[] = [
  {
    ...ask,
    path: 'v3.2/driver/ratings',
    answer: (world, { params }, driver) => success(ratingOf(world, driver, params.service_type)),
  },
  ...['trip', 'parcel', 'cargo'].map(
    (server): Route => ({
      ...ask,
      path: `v3.2/${server}/ratings_history`,
      answer: (world, { params }, driver) =>
        success({ ratings: ratingsOf(world, driver, params.service_type) }),
    }),
  ),
]
