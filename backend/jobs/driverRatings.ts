import type { Driver } from '../core/drivers.ts'
import { success } from '../core/http.ts'
import type { Route } from '../core/Route.ts'
import type { World } from '../core/World.ts'
import { dayBefore } from './history.ts'
import { ledgerOf } from './ledger.ts'

/** What the sample customers say of their drivers, in turn. */
const verdicts = [
  { rate: 4, review: '' },
  { rate: 5, review: 'Friendly, and right on time.' },
  { rate: 5, review: '' },
  { rate: 3, review: 'He took the long way round, though I had told him of the shorter one by the river.' },
  { rate: 5, review: 'A clean car and a calm driver.' },
]

/** Each job of the service that was completed since the world began has one, the newest first. */
const ratingsOf = (world: World, driver: Driver, service: unknown) =>
  ledgerOf(world, driver, { services: [Number(service)], since: Number(dayBefore(world, 0)) })
    .flatMap(({ job }) => verdicts[job.id % verdicts.length] ?? [])
    .toReversed()

const ask = { method: 'GET', needs: ['driver_id', 'service_type'] } as const

/** How the customers have rated a driver. */
export const driverRatingRoutes: Route[] = [
  {
    ...ask,
    path: 'v3.2/driver/ratings',
    answer(world, { params }, driver) {
      const ratings = ratingsOf(world, driver, params.service_type)
      const stars = ratings.reduce((sum, { rate }) => sum + rate, 0)
      return success({
        avg_rating: Number((stars / ratings.length || 0).toFixed(2)),
        total_ratings: ratings.length,
      })
    },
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
