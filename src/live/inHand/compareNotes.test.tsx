import { afterEach, expect, test, vi } from 'vitest'
import type { RouteName } from '#/core/navigation/RouteParams'
import { setSessionField, setTripField, store } from '#/core/store/store'
import { DashboardApi } from '#/net/clients/DashboardApi'
import { answerByPath } from '#/testing/answerByPath'
import { mountStack } from '#/testing/mount'
import { compareNotes } from './compareNotes'

afterEach(() => vi.restoreAllMocks())

test.each<[where: string, routes: RouteName[], isLed: boolean]>([
  ['at a list above the home', ['Home', 'ScheduleMain'], true],
  ['at a chat that a tapped notice has opened', ['Chat'], false],
  ['at a list that a tapped notice has opened', ['ScheduleMain'], false],
])('on a trip, a driver %s', async (_, routes, isLed) => {
  answerByPath({})
  const ask = vi.spyOn(DashboardApi, 'checkActiveRide').mockReturnValue(undefined)
  store.dispatch(setSessionField('is_logged_in', true))
  store.dispatch(setSessionField('isOnline', true))
  store.dispatch(setSessionField('user', { id: 7 }))
  store.dispatch(setTripField('currentTrip', { id: 51, status: 3, type: 1 }))
  await mountStack(
    {},
    routes.map(name => ({ name })),
  )
  compareNotes()
  expect(ask).toHaveBeenCalledTimes(Number(isLed))
})
