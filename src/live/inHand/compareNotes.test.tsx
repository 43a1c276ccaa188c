import { afterEach, expect, test, vi } from 'vitest'
import type { RouteName } from '#/core/navigation/RouteParams'
import { setSessionField, setTripField, store } from '#/core/store/store'
import { sendNotification } from '#/live/notifications/PushNotificationHandler'
import { DashboardApi } from '#/net/clients/DashboardApi'
import { answerByPath } from '#/testing/answerByPath'
import { mountStack } from '#/testing/mount'
import { compareNotes, openActiveOrKeptJob } from './compareNotes'
import { workInHand } from './heldJobs'

vi.mock('#/live/notifications/PushNotificationHandler', { spy: true })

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

test('a load that is not booked for later stands in no list, and is told once to a driver who was given it without a word', async () => {
  answerByPath({
    active_trip: { id: 77, type: '9' },
    'cargo/scheduled': { cargos: [] },
    'cargo/77': { cargo: { cargo_status: 3, cargo_number: 5077, driver_id: 7 } },
  })
  store.dispatch(setSessionField('is_logged_in', true))
  store.dispatch(setSessionField('isOnline', true))
  store.dispatch(setSessionField('user', { id: 7 }))
  store.dispatch(setSessionField('activeServices', [{ service_type_id: 9 }]))
  store.dispatch(setTripField('trip', {}))
  store.dispatch(setTripField('readLists', [9]))
  await mountStack({}, [{ name: 'Home' }])
  vi.mocked(sendNotification).mockClear()
  await compareNotes()
  await expect.poll(() => store.getState().trip.listedJobs).toMatchObject([{ id: 77, type: 9 }])
  await compareNotes()
  const told = vi.mocked(sendNotification).mock.calls.map(([{ id, title }]) => [id, title])
  expect(told).toEqual([['given/9/77', '#5077']])
})

test.each([
  ['a load that he has yet to pick up waits in its list', 3, true],
  ['a load that only the server names waits in its list', 3, false],
  ['a load that he has aboard too opens again', 5, true],
])('after a reload with an order aboard, %s', (_, status, isKept) => {
  const load = { id: 77, type: 9, status }
  store.dispatch(setTripField('listedJobs', [load, { id: 5, type: 7, status: 7 }]))
  store.dispatch(setTripField('currentTrip', isKept ? load : {}))
  const isBegun = status === 5
  expect(openActiveOrKeptJob({ id: 77, type: 9 })).toBe(isBegun)
  expect(workInHand()[0]).toMatchObject({ type: isBegun ? 9 : 7 })
})
