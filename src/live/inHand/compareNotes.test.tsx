import { afterEach, expect, test, vi } from 'vitest'
import type { RouteName } from '#/core/navigation/RouteParams'
import { setSessionField, setTripField, store } from '#/core/store/store'
import { sendNotification } from '#/live/notifications/PushNotificationHandler'
import { DashboardApi } from '#/net/clients/DashboardApi'
import { answerByPath } from '#/testing/answerByPath'
import { mountStack } from '#/testing/mount'
import { compareNotes, openActiveOrKeptJob } from './compareNotes'
import { changeJob, dropJob, holdJob, workInHand } from './heldJobs'

vi.mock('#/live/notifications/PushNotificationHandler', { spy: true })

afterEach(() => vi.restoreAllMocks())

test.each<[where: string, routes: RouteName[], isLed: boolean]>([
  ['has opened a list above his home', ['Home', 'ScheduleMain'], true],
  ['has opened a chat by a tap on a notice', ['Chat'], false],
  ['has opened a list by a tap on a notice', ['ScheduleMain'], false],
])('whether a driver on a trip is led back to it if he %s', async (_, routes, isLed) => {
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

test("a driver who was given a load without a message is told of it once, though it is in none of the server's lists", async () => {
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

test.each<[what: string, type: number, open: RouteName, goesOn: boolean]>([
  ['the load beneath goes on', 9, 'CargoOnTrip', true],
  ['the order beneath goes on', 7, 'FoodLiveTask', true],
  ['a load whose screen has closed waits in its list', 9, 'Home', false],
])('if a driver is given a parcel and loses it before he took note, %s', async (_, type, open, goesOn) => {
  const carried = { id: 78, type, status: 5 }
  const parcel = { id: 79, type: 8, status: 3 }
  await mountStack({ [open]: () => null }, [{ name: open }])
  store.dispatch(setTripField('trip', {}))
  holdJob(carried)
  changeJob({ user_id: 9 })
  holdJob(parcel)
  expect(store.getState().trip.currentTrip).toEqual(parcel)
  dropJob(parcel)
  expect(store.getState().trip.currentTrip).toEqual(goesOn ? carried : {})
  if (goesOn) expect(store.getState().trip.trip).toEqual({ id: 78, user_id: 9 })
  dropJob(carried)
})

test.each([
  ['a load that the driver has yet to pick up waits in its list', 3, true],
  ['a load that only the server names waits in its list', 3, false],
  ['a load that is aboard as well opens again', 5, true],
])('after a reload with an order aboard, %s', (_, status, isKept) => {
  const load = { id: 77, type: 9, status }
  store.dispatch(setTripField('listedJobs', [load, { id: 5, type: 7, status: 7 }]))
  store.dispatch(setTripField('currentTrip', isKept ? load : {}))
  const isBegun = status === 5
  expect(openActiveOrKeptJob({ id: 77, type: 9 })).toBe(isBegun)
  expect(workInHand()[0]).toMatchObject({ type: isBegun ? 9 : 7 })
})
