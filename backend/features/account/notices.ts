/*
 * Keeps a list of notices for each driver, gives it to the application page by page, and lets the
 * desk write into it. Reading and writing share the list from `noticesOf`, and new notices go in
 * at the front to keep the newest first.
 */
import type { DeskAction } from '../../core/DeskAction.ts'
import { driverWithId, perDriver } from '../../core/drivers.ts'
import { success } from '../../core/http.ts'
import type { Route } from '../../core/Route.ts'

const DAY = 24 * 60 * 60

const now = () => Math.floor(Date.now() / 1000)

/** The company's notices to a driver, the newest first. */
const noticesOf = perDriver(({ user }) => [
  {
    title: 'Harbour Street is closed on Sunday',
    message: 'The market takes the whole street from 7 to 15 hours. Please pick riders up at its corners.',
    date: now() - DAY,
  },
  {
    title: `Welcome, ${user.first_name}`,
    message: 'We are glad that you drive with us.',
    date: now() - 9 * DAY,
  },
])

export const noticeRoutes: Route[] = [
  {
    method: 'GET',
    path: 'v3.2/alert/notification',
    needs: ['user_id', 'user_type', 'start', 'limit'],
    answer(_, { params }, driver) {
      const all = noticesOf(driver)
      // Converted first, since adding two strings would join them. With two notices, start 0 and
      // limit 1 give the first one and "N"; limit 10 gives both and "Y".
      const end = Number(params.start) + Number(params.limit)
      return success({
        notifications: all.slice(Number(params.start), end),
        is_last: end >= all.length ? 'Y' : 'N',
      })
    },
  },
]

export const writeNotice: DeskAction = {
  name: 'notice',
  label: "Write into a driver's notifications",
  fields: () => ({ driver: '1', title: 'News', message: 'Fares rise on Monday.', count: 1 }),
  labels: { count: 'how many, numbered' },
  run(world, { driver, title = '', message = '', count }) {
    // The cap also bounds the number of arguments that `unshift` gets below. A count of 3 gives
    // "News 3", "News 2" and "News 1", the highest first; a single notice gets no number.
    const length = Math.min(Number(count), 10_000)
    const notices = Array.from({ length }, (_, index) => ({
      title: length > 1 ? `${title} ${length - index}` : title,
      message,
      date: now(),
    }))
    return noticesOf(driverWithId(world, driver)).unshift(...notices)
  },
}
