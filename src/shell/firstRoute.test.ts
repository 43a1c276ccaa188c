import { expect, test } from 'vitest'
import { setSessionField, store } from '#/core/store/store'
import { formatDate } from '#/rules/dates'
import { prepareFirstRoute } from './firstRoute'

test("a start that leads straight to a reminder writes its date in the driver's language", async () => {
  store.dispatch(setSessionField('is_logged_in', true))
  store.dispatch(setSessionField('language', { id: 2, name: 'Français', keyword: 'fr' }))
  await prepareFirstRoute({ name: 'ScheduleReminder' })
  expect(formatDate(new Date(2026, 0, 5), 'dddd', false)).toBe('lundi')
})
