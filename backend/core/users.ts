import { companyIn } from './company.ts'
import type { Driver } from './drivers.ts'
import { problem, success } from './http.ts'
import type { Route } from './Route.ts'
import { riderOf } from './riders.ts'
import type { World } from './World.ts'

/** The record of a driver that the application keeps as its user. */
export const userRecordOf = (world: World, { user }: Driver) => ({ ...user, company_id: companyIn(world).id })

/** What a signed-in driver can ask about himself and about riders. */
export const userRoutes: Route[] = [
  {
    method: 'GET',
    path: 'v3.2/auth/user/:user_id',
    isAboutRider: true,
    answer(world, { params }, driver) {
      if (String(params.user_id) === String(driver.user.id))
        return success({ user: userRecordOf(world, driver) })
      const rider = riderOf(world, params.user_id)
      return rider ? success({ user: rider.user }) : problem(403, 'This belongs to another driver')
    },
  },
  {
    method: 'GET',
    path: 'v3/driver/detail/:driver_id',
    answer: (_world, _request, { user, details }) => success({ id: user.id, ...details }),
  },
]
