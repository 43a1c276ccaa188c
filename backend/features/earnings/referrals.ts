/*
 * Answers read-only requests about a referral programme: a driver's code, the people who signed up
 * with it, and the terms. Nothing is stored: the code is computed from the driver's id and the
 * list is built again on each call. The first two routes share a wrapper that checks the user
 * type, while the terms check the programme id.
 */
import type { Driver } from '../../core/drivers.ts'
import { type ApiRequest, problem, refusal, success } from '../../core/http.ts'
import type { Route } from '../../core/Route.ts'
import type { World } from '../../core/World.ts'
import { dayBefore, hasHistory } from '../../jobs/history.ts'
import { pageOf } from '../../jobs/lists.ts'

const PROGRAM = 'bring-a-friend'

const friends =
  'Lena Brandt,Omar Faruk,Priya Nair,Jonas Weber,Mei Lin,Tomas Silva,Nadia Karim,Kofi Mensah,Ines Moreau,Yuri Sokol,Alma Reyes,Noah Berg'

/**
 * The friend at an index signed up 5 + index * 23 days back, so the list starts with the newest at
 * 5 days and ends with the twelfth at 258. setHours returns milliseconds, and the division turns
 * them into seconds.
 */
const referralsOf = (world: World, driver: Driver) =>
  (hasHistory(driver) ? friends.split(',') : []).map((user_name, index) => ({
    user_image: '',
    user_name,
    refer_date: dayBefore(world, 5 + index * 23).setHours(12) / 1000,
    phone_no: `+1 ${2_025_550_181 + index}`,
  }))

/** For this service a driver is a "D". */
const forDriver = (answer: (world: World, params: ApiRequest['params'], driver: Driver) => object) =>
  ({
    method: 'GET',
    needs: ['user_id', 'user_type'],
    // With any other user_type, the wrapped function does not run.
    answer: (world: World, { params }: ApiRequest, driver: Driver) =>
      params.user_type === 'D' ? success(answer(world, params, driver)) : problem(400, 'No such user_type'),
  }) as const

/** A driver's code, and who has signed up with it. */
export const referralRoutes: Route[] = [
  {
    path: 'v3/referral/getcode',
    ...forDriver((_world, _params, { user }) => ({
      referral_code: `DRIVE${100 + user.id}`,
      referral_program_id: PROGRAM,
    })),
  },
  {
    path: 'v3/referral/history',
    ...forDriver((world, params, driver) =>
      pageOf(referralsOf(world, driver), params, 'history', entry => entry),
    ),
  },
  {
    method: 'GET',
    path: 'v3/referral/terms',
    needs: ['ref_program_id'],
    answer: (_, { params }) =>
      params.ref_program_id === PROGRAM
        ? success({ terms: '<p>Your code is for friends who have never driven with us.</p>' })
        : refusal('There is no such program'),
  },
]
