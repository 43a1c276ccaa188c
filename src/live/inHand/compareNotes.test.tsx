import { afterEach, expect, test, vi } from 'vitest'
import { routesOfJob } from '#/core/navigation/jobRoutes'
import { NavigationService, navigationRef } from '#/core/navigation/NavigationService'
import type { RouteName } from '#/core/navigation/RouteParams'
import { note } from '#/core/store/jobNotes'
import { setSessionField, setTripField, store } from '#/core/store/store'
import type { CurrentTrip } from '#/core/store/TripSlice'
import { sendNotification } from '#/live/notifications/PushNotificationHandler'
import { DashboardApi } from '#/net/clients/DashboardApi'
import { phoneTime } from '#/platform/phoneClock'
import { answerByPath, lost } from '#/testing/answerByPath'
import { Elsewhere, mountStack } from '#/testing/mount'
import { openRoutes } from '#/testing/openRoutes'
import { signIn } from '#/testing/session'
import { shortenWait } from '#/testing/shortWait'
import { checkNextTrip } from './checkNextTrip'
import { compareNotes, openActiveOrKeptWork } from './compareNotes'
import { dropJob, holdJob, isBehindAnother, putDown, takeUp } from './heldJobs'
import { listJob } from './listedJobs'

vi.mock('#/live/notifications/PushNotificationHandler', { spy: true })

afterEach(() => vi.restoreAllMocks())

test.each<[where: string, routes: RouteName[], isLed: boolean]>([
  ['has opened a list above his home', ['Home', 'ScheduleMain'], true],
  ['has opened a chat by a tap on a notice', ['Chat'], false],
  ['has opened a list by a tap on a notice', ['ScheduleMain'], false],
])('whether a driver on a trip is led back to it if he %s', async (_, routes, isLed) => {
  answerByPath({ active_trip: { id: 51, type: 1 } })
  store.dispatch(setSessionField('is_logged_in', true))
  store.dispatch(setSessionField('isOnline', true))
  store.dispatch(setSessionField('user', { id: 7 }))
  store.dispatch(setTripField('currentTrip', { id: 51, status: 3, type: 1 }))
  await mountStack(
    {},
    routes.map(name => ({ name })),
  )
  await compareNotes()
  await expect.poll(openRoutes).toEqual(isLed ? ['OnTrip'] : routes)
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

test('what the server names after its first answer is news, even if the lists cannot be read', async () => {
  const his = { driver_id: 8 }
  const [known, news] = [
    { id: 82, type: 9 },
    { id: 83, type: 1 },
  ]
  const named = [known, news]
  answerByPath({
    active_trip: () => named.shift(),
    scheduled: lost,
    'cargo/82': { cargo: { ...his, cargo_status: 3, cargo_number: 5082 } },
    'trip/83': { trip: { ...his, trip_status: 3, trip_number: 5083 } },
  })
  signIn({ isOnline: true, user: { id: his.driver_id } })
  store.dispatch(setTripField('readLists', []))
  vi.mocked(sendNotification).mockClear()
  await mountStack({ CargoOnTrip: Elsewhere }, [{ name: 'Home' }])
  await compareNotes()
  await expect.poll(() => navigationRef.getCurrentRoute()?.name).toBe('CargoOnTrip')
  await compareNotes()
  await expect
    .poll(() => vi.mocked(sendNotification).mock.calls.map(([{ title }]) => title))
    .toEqual(['#5083'])
  dropJob(known)
  dropJob(news)
})

const load = { id: 77, type: 9, status: 3 }
const delivered = { id: 78, type: 9, status: 5 }

test.each<[where: string, id: number, first: (CurrentTrip | undefined)[]]>([
  ['', 91, []],
  [', though the first question there gets no answer', 92, [undefined]],
  [', though the server goes on naming the one that he has delivered', 93, [delivered]],
])(
  'a load that he has accepted on another phone opens at his home after the one aboard%s',
  async (_, id, first) => {
    shortenWait(3000)
    const second = { id, type: 9, status: 3 }
    const replies: (CurrentTrip | undefined)[] = [second, ...first]
    answerByPath({ 'cargo/scheduled': { cargos: [] } })
    vi.spyOn(DashboardApi, 'checkActiveRide').mockImplementation((...[, onRide, onError]) => {
      const reply = replies.length > 0 ? replies.shift() : second
      if (reply) onRide?.(reply)
      else onError?.()
    })
    signIn({ isOnline: true })
    takeUp(delivered)
    const place = { latitude: 0, longitude: 0 }
    note(delivered, {
      end: { time: phoneTime(), place, stops: [], distance: 0, pickUpDistance: 0, waited: 0 },
    })
    await mountStack({ CargoOnTrip: Elsewhere }, [{ name: 'CargoOnTrip' }])
    // The server has closed the load, and its answer is still on the way.
    await compareNotes()
    dropJob(delivered)
    NavigationService.reset('Home')
    await compareNotes()
    await expect
      .poll(() => navigationRef.getCurrentRoute())
      .toMatchObject({ name: 'CargoOnTrip', params: { trip: { id } } })
    dropJob(second)
  },
)

const order = { id: 5, type: 7, status: 4 }
const ride = { id: 41, type: 1, status: 3 }
const carried = { ...order, status: 7 }
const atVendor = { ...order, status: 6 }
const aboard = { ...load, status: 5 }

test.each<[what: string, his: CurrentTrip[], next: CurrentTrip, front: CurrentTrip, waits: boolean]>([
  ['a ride waits for an order aboard', [carried], ride, carried, true],
  ["a ride waits while he stands at the vendor's counter", [atVendor], ride, atVendor, true],
  ['a ride does not wait for an order that he has yet to fetch', [order], ride, ride, false],
  ['a ride does not wait for a load aboard', [aboard], ride, ride, false],
  ['a ride waits for an order, though a load is aboard as well', [aboard, carried], ride, carried, true],
  ['a load waits for an order aboard', [carried], load, carried, true],
  ['an order waits for a load aboard', [aboard], order, aboard, true],
  ['an order waits for a ride', [ride], order, ride, true],
])('%s, also after a reload', (_, his, next, front, waits) => {
  const reset = vi.spyOn(NavigationService, 'reset').mockReturnValue(undefined)
  store.dispatch(setTripField('listedJobs', []))
  store.dispatch(setTripField('trip', {}))
  store.dispatch(setTripField('nextTrip', {}))
  for (const job of his) {
    if (job !== ride) listJob(job)
    takeUp(job)
  }
  expect(isBehindAnother(next)).toBe(waits)
  holdJob(next)
  openActiveOrKeptWork(undefined)
  expect(reset.mock.lastCall).toEqual([routesOfJob(front.type)?.onTrip, { trip: { id: front.id } }])
  // He has put it down and looks at his home. If he has begun several, he chooses in their lists.
  if (front !== ride) putDown()
  expect(openActiveOrKeptWork(undefined)).toBe(his.length === 1)
  for (const job of [front, ...his, next]) dropJob(job)
})

test('a passenger who is in the car already goes before an order aboard', async () => {
  answerByPath({ 'trip/41': { trip: { trip_status: 5, driver_id: 7 } } })
  const reset = vi.spyOn(NavigationService, 'reset').mockReturnValue(undefined)
  listJob(carried)
  holdJob(ride)
  expect(store.getState().trip.nextTrip).toEqual(ride)
  await checkNextTrip()
  expect(reset).toHaveBeenCalledExactlyOnceWith('OnTrip', { trip: { id: 41 } })
  expect(store.getState().trip).toMatchObject({ currentTrip: { ...ride, status: 5 }, nextTrip: {} })
  for (const job of [carried, ride]) dropJob(job)
})

test('of several jobs that the company gives a driver on a trip, each follows in its turn', () => {
  const [running, ...given] = [61, 62, 63, 64].map(id => ({ id, type: 1, status: 3 }))
  for (const job of [running, ...given]) if (job) holdJob(job)
  const current = () => store.getState().trip.currentTrip.id
  dropJob({ id: 63, type: 1 })
  for (const id of [61, 62, 64]) {
    expect(current()).toBe(id)
    dropJob({ id, type: 1 })
  }
  expect(store.getState().trip).toMatchObject({ currentTrip: {}, nextTrip: {}, furtherTrips: [] })
})

test('the pickup of a load that he has opened himself opens again after a reload, with an order aboard', () => {
  const reset = vi.spyOn(NavigationService, 'reset').mockReturnValue(undefined)
  for (const job of [load, carried]) listJob(job)
  takeUp(load)
  openActiveOrKeptWork({ id: 77, type: 9 })
  expect(reset).toHaveBeenCalledExactlyOnceWith('CargoOnTrip', { trip: { id: load.id } })
  for (const job of [load, carried]) dropJob(job)
})
