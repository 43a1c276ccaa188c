import { success } from '../../core/http.ts'
import type { Route } from '../../core/Route.ts'
import { SERVICE } from '../../core/services.ts'

const DAY = 24 * 60 * 60_000

const monthAround = (now: number) => ({
  start_date: new Date(now - 10 * DAY).toISOString(),
  end_date: new Date(now + 20 * DAY).toISOString(),
})

/** The bonuses that the company offers. */
export const incentiveRoutes: Route[] = [
  {
    method: 'GET',
    path: 'v3.2/incentive/ongoing',
    needs: ['driver_id', 'service_type'],
    answer(_, { params }) {
      if (Number(params.service_type) !== SERVICE.taxi) return success([])
      const program = {
        _id: 'busy-evenings',
        incentive_title: 'Busy evenings',
        ...monthAround(Date.now()),
        is_time_based: 0,
        calculation_interval: 2,
        incentive_terms: '<p>For trips that begin in the town.</p>',
      }
      return success([{ incentive_program: program }])
    },
  },
]
