/*
 * Builds a table of routes, each pairing a method and path with the function that answers it.
 * Calls about one trip pass a callback to `forAnyJob`, which hands it the job; the others work
 * from the driver, the parameters or a fixed list. Path pictures and driver ratings join at the
 * end.
 */
import { NOTHING_FOUND, refusal, success } from '../core/http.ts'
import type { Route } from '../core/Route.ts'
import { forAnyJob, rate } from './answers.ts'
import { driverRatingRoutes } from './driverRatings.ts'
import { paymentOf, runningJobs } from './Job.ts'
import { pathPictureRoute } from './pathPictures.ts'

/**
 * The position decides the id sent to the phone: the third reason gets 3. Inserting or reordering
 * entries shifts the ids, so append new ones.
 */
const reasons = [
  'The rider did not come',
  'The rider asked me to cancel',
  'I cannot reach the pickup',
  'Something is wrong with the vehicle',
]

/**
 * Without `as const` the method would widen to `string` once spread into a route.
 */
const ask = { method: 'GET' } as const
const post = { method: 'POST' } as const

/** The calls that are the same for all services. */
export const jobRoutes: Route[] = [
  {
    ...ask,
    path: 'v3.2/driver/active_trip',
    needs: ['driver_id'],
    // With no running job the answer is still a success, with an empty object.
    answer(world, _, driver) {
      const [job] = runningJobs(world, driver)
      return success(job ? { id: job.id, type: job.service.type, status: job.status } : {})
    },
  },
  {
    ...ask,
    path: 'v3.2/wallet/trip',
    needs: ['user_id', 'wallet_id', 'trip_id'],
    isAboutRider: true,
    answer: forAnyJob(({ takings }) =>
      takings?.byWallet
        ? success({ amount: takings.byWallet })
        : refusal('No wallet has paid', NOTHING_FOUND),
    ),
  },
  {
    ...ask,
    path: 'v3.2/base/tip',
    needs: ['trip_id'],
    answer: forAnyJob(job => {
      // A tip of 0 is falsy, so it leads to the refusal.
      const tip = { amount: job.booking.tip, payment_mode: paymentOf(job).payment_mode }
      return tip.amount ? success({ tip }) : refusal('There is no tip', NOTHING_FOUND)
    }),
  },
  {
    ...post,
    path: 'v3.2/trip/rating',
    needs: ['trip_type', 'from_user_id', 'to_user_id', 'rate', 'review', 'trip_id'],
    answer: forAnyJob(rate),
  },
  {
    ...ask,
    path: 'v3.2/base/cancellation_reason',
    needs: ['user_type', 'service_type', 'trip_status'],
    // No parameter is read, so each caller gets the same list.
    answer: () =>
      success({
        reasons_list: reasons.map((cancellation_title, index) => ({
          cancellation_reason_id: index + 1,
          cancellation_title,
        })),
      }),
  },
  {
    ...post,
    path: 'v3.2/alert/sos',
    needs: ['user_id', 'user_type', 'trip_type', 'comment', 'latitude', 'longitude', 'address', 'trip_id'],
    // The name comes from the driver's own record, not from `user_id`, and no job is looked up.
    answer(world, { params }, { user }) {
      world.log.add('message', `SOS of ${user.first_name} at ${params.address}`, params, true)
      return success({})
    },
  },
  pathPictureRoute,
  ...driverRatingRoutes,
]
