/*
 * Offers the reasons for asking for help and collects what drivers send. An issue is stored as a
 * finished row of the desk's table, in a list for each world that the panel shows unchanged.
 */
import type { Cell, Panel } from '../../core/Feature.ts'
import { success } from '../../core/http.ts'
import type { Route } from '../../core/Route.ts'
import { SERVICE } from '../../core/services.ts'
import { perWorld } from '../../core/World.ts'

/**
 * `issue_description` is optional in both lists, so a reader must not count on it.
 */
const inGeneral = [
  {
    issue_title: 'A payout is missing',
    issue_description: 'Tell us the day and the amount that you expected.',
  },
  { issue_title: 'I get no requests', issue_description: 'Tell us where you were, and since when.' },
  { issue_title: 'Something else' },
]

const ofAJob = [
  { issue_title: 'The fare is wrong', issue_description: 'Tell us what it should have been, and why.' },
  { issue_title: 'The customer left something behind' },
]

/** The reasons for which a driver can ask for help. The company has none for cargo. */
function reasonsFor(service: number) {
  // Service 0 means help outside any job. A number that is neither 0 nor cargo, even `NaN`, gets
  // the reasons for a job.
  if (service === 0) return inGeneral
  return service === SERVICE.cargo ? [] : ofAJob
}

const issuesIn = perWorld((): Cell[][] => [])

export const helpRoutes: Route[] = [
  {
    method: 'GET',
    path: 'v3.2/base/issue_reasons',
    needs: ['company_id', 'user_type', 'service_type'],
    answer: (_, { params }) => success({ reasons_list: reasonsFor(Number(params.service_type)) }),
  },
  {
    method: 'POST',
    path: 'v3/alert/issue',
    needs: ['user_id', 'user_type', 'title', 'description'],
    answer(world, { params: { trip_id = '', title, description } }, { user }) {
      // The order must match the panel's columns. `trip_id` is not required, so an issue without a
      // job has an empty cell there.
      issuesIn(world).push([user.first_name, trip_id, title, description].map(String))
      return success()
    },
  },
]

export const issuePanel: Panel = {
  title: 'Issues',
  columns: ['Driver', 'Job', 'Title', 'Message'],
  rows: issuesIn,
}
