/*
 * Reads and updates a driver's profile on the one `user` object that the caller check hands over,
 * so later reads show earlier changes.
 */
import { riderOf } from '../jobs/riders.ts'
import { problem, success } from './http.ts'
import type { Route } from './Route.ts'

/** What a driver may change of his own account. */
const CHANGEABLE = ['first_name', 'last_name', 'email', 'image', 'language']

/** What a driver who is signed in learns of himself. */
export const accountRoutes: Route[] = [
  {
    method: 'GET',
    path: 'v3.2/auth/user/:user_id',
    isAboutRider: true,
    answer(world, { params }, { user }) {
      // `isAboutRider` exempts "user_id" from the caller check, so this comparison must tell the
      // driver himself from a rider.
      const isOwn = String(params.user_id) === String(user.id)
      if (isOwn) return success({ user: { ...user, company_id: world.company.id } })
      const rider = riderOf(world, params.user_id)
      return rider ? success({ user: rider.user }) : problem(403, 'This belongs to another driver')
    },
  },
  {
    method: 'PUT',
    path: 'v3.2/auth/user/:user_id',
    answer({ company }, { params }, { user }) {
      // Other names are dropped without an error: of `first_name` and `id`, only `first_name` is
      // changed. This also drops the `user_id` from the path.
      const changes = Object.entries(params).filter(([name]) => CHANGEABLE.includes(name))
      Object.assign(user, Object.fromEntries(changes))
      return success({ user: { ...user, company_id: company.id } })
    },
  },
  {
    method: 'GET',
    path: 'v3/driver/detail/:driver_id',
    answer: (_world, _request, { user, details }) => success({ id: user.id, ...details }),
  },
]
