/*
 * Checks which screen a tapped notification opens, what is returned for the start of the
 * application, and that the notification is removed. The store, the event bus and the navigation
 * service are real, but the current screen is faked and the calls that open screens are recorded.
 * State in the store lasts from one test to the next, so it is set again before each test or put
 * back after it.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { getDefautDriverConfig } from '#/config/company/getDefautDriverConfig'
import { EventBus } from '#/core/EventBus'
import { NavigationService, noteOpenRoutes } from '#/core/navigation/NavigationService'
import { setSessionField, setTripField, store } from '#/core/store/store'
import { cancel } from '#/platform/localNotifications'
import { handleRedirection } from './handleRedirection'
import { tell } from './notices'
import * as PushNotificationHandler from './PushNotificationHandler'

vi.mock('#/platform/localNotifications', { spy: true })
vi.mock('./PushNotificationHandler', { spy: true })

const navigate = vi.spyOn(NavigationService, 'navigate')
const push = vi.spyOn(NavigationService, 'push')
const screen = vi.spyOn(NavigationService, 'getScreen')

/**
 * Fakes the open screen and then reports the change, so that a tap that waits for the end of the
 * start looks again.
 */
function show(name: string): void {
  screen.mockReturnValue({ key: name, name })
  noteOpenRoutes()
}

beforeEach(() => {
  vi.clearAllMocks()
  store.dispatch(setSessionField('serviceAreadID', 12))
  store.dispatch(setSessionField('isOnline', true))
  // This is not one of the passing screens of the start, so a tap acts without waiting.
  show('MainHome')
})

/** The home with the lists of a service. It opens above a running job, which has no home beneath it. */
const home = (service_type: number, isOwn: boolean) => [
  'Home',
  { screen: 'MainHome', params: { service_type, isOwn } },
]
/**
 * Lists the `navigate` calls before the `push` calls, whatever their real order was.
 */
const opened = () => [...navigate.mock.calls, ...push.mock.calls]

/** Waits until the code has loaded that opens the driver's own jobs. A tap just before has done all it does by then. */
async function tap(message: Parameters<typeof handleRedirection>[0]) {
  const result = handleRedirection(message)
  await import('#/live/inHand/ownLists')
  // A timer runs after the promise callbacks that are already waiting, so the lists have been
  // opened by then.
  await new Promise(done => setTimeout(done))
  return result
}

// Each row has the type, the expected call and the returned value. These can differ: `Sreminder`
// opens page 1 but returns the trip, and `wallet` returns nothing, as it cannot be the first
// screen. `complete_ride` has no case of its own, so it opens nothing.
test.each([
  ['admin', ['Notifications'], { route: 'Notifications' }],
  ['wallet', ['WalletList'], {}],
  ['chat', ['Chat'], { route: 'Chat' }],
  ['Sreminder', ['ScheduleMain', { page: 1 }], { route: 'ScheduleMain', params: { trip: { id: '31' } } }],
  ['broadcast', ['ScheduleMain'], {}],
  ['parcel_broadcast', home(8, false), {}],
  ['delivery_broadcast', ['FoodOrderTabs', { serviceAreadID: undefined, page: 1 }], {}],
  ['RSreminder', home(2, true), {}],
  ['CRSreminder', home(9, true), {}],
  ['complete_ride', undefined, {}],
])('a tapped "%s" notification opens %j', async (type, call, result) => {
  expect(await tap({ id: '9', data: { type, tripId: '31' } })).toEqual(result)
  expect(opened()).toEqual(call ? [call] : [])
  expect(cancel).toHaveBeenCalledWith('9')
})

// If both settings are "Y", the area of the notice counts, and without one the driver's own area,
// 12 from the session. Otherwise no area is passed on, even if the notice names 13.
test.each([
  ['Y', 'Y', undefined, 12],
  ['Y', 'Y', '13', '13'],
  ['Y', 'N', '13', undefined],
  ['N', 'Y', undefined, undefined],
] as const)(
  'with areas "%s" and couriers bound to their own "%s", a notice of open orders in area %s opens the list of area %s',
  async (service_area_enable, restrict_service_area, area, serviceAreadID) => {
    const config = getDefautDriverConfig()
    Object.assign(config.delivery_config, { service_area_enable, restrict_service_area })
    store.dispatch(setSessionField('company_config', config))
    // Registered before the tap, so that the settings do not leak into later tests even if an
    // expectation fails.
    onTestFinished(() => void store.dispatch(setSessionField('company_config', undefined)))
    await tap({ data: { type: 'delivery_broadcast', ...(area && { area }) } })
    expect(opened()).toEqual([['FoodOrderTabs', { serviceAreadID, page: 1 }]])
  },
)

// Job 41 is running. Its notice opens it, unless its screen is already in front. Job 42 is not
// running, so its notice leads to the list of bookings.
test.each([
  ['ScheduleMain', 'the running job', 41, ['OnTrip', { trip: { id: 41 } }]],
  ['OnTrip', 'the job that is open', 41, undefined],
  ['OnTrip', 'a booking', 42, ['ScheduleMain', { page: 1 }]],
])('while "%s" is open, a tap on the notice of %s opens that job', async (name, _what, id, call) => {
  onTestFinished(() => void store.dispatch(setTripField('currentTrip', {})))
  store.dispatch(setTripField('currentTrip', { id: 41, type: 1, status: 3 }))
  const reset = vi.spyOn(NavigationService, 'reset').mockReturnValue()
  show(name)
  const notify = vi.spyOn(PushNotificationHandler, 'sendNotification')
  tell({ topic: 'given', job: { id, type: 1 } })
  // The tap gets exactly the data that `tell` has put in the notice, so this also checks that both
  // sides agree on the format. The id arrives as the string "41", while the store holds a number.
  await tap({ data: notify.mock.lastCall?.[0].userInfo })
  expect([...opened(), ...reset.mock.calls]).toEqual(call ? [call] : [])
})

test('a tap on the notice of a chat message opens the chat of that trip and rider', () => {
  // The payload is a JSON string within the data. Its `driver_id` 31 becomes the string "31", but
  // `trip_id` stays a number.
  const data = JSON.stringify({ message: 'Hi', driver_id: 31, trip_id: 8 })
  const params = { tripId: 8, userId: '31' }
  expect(handleRedirection({ data: { type: 'chat', data } })).toEqual({ route: 'Chat', params })
  expect(navigate.mock.lastCall).toEqual(['Chat', params])
})

// The parcel event says which list to select. The delivery event is empty even for "Y", because
// there the page is passed with the route.
test.each([
  ['parcel_broadcast', 'OnParcelBroadcast', undefined, { isOwn: false }],
  ['parcel_broadcast', 'OnParcelBroadcast', 'Y', { isOwn: true }],
  ['delivery_broadcast', 'OnDeliveryBroadcast', 'Y', {}],
] as const)(
  'a tap on "%s" also selects the right list in the open home, by "%s"',
  async (type, key, isOwn, news) => {
    const select = vi.fn()
    EventBus.listen(key, 'test', select)
    await tap({ data: { type, ...(isOwn && { isOwn }) } })
    expect(select).toHaveBeenCalledExactlyOnceWith(news)
    EventBus.removeEventFromKey(key, 'test')
  },
)

test('for a driver who is offline, a tap only removes the notification', () => {
  store.dispatch(setSessionField('isOnline', false))
  expect(handleRedirection({ id: '9', data: { type: 'chat' } })).toEqual({})
  expect(navigate).not.toHaveBeenCalled()
  expect(cancel).toHaveBeenCalledWith('9')
})

test.each([
  ['admin', 'Notifications'],
  ['wallet', 'WalletList'],
  ['broadcast', 'ScheduleMain'],
  ['parcel_broadcast', 'Home'],
  ['delivery_broadcast', 'FoodOrderTabs'],
])(
  'a tap on "%s" during the start opens %s as soon as the first real screen is open',
  async (type, route) => {
    // "Splash" and "Home" both count as passing, so the tap has to wait until "MainHome" is
    // reported.
    show('Splash')
    await tap({ data: { type } })
    // The navigator reports the drawer first, and then the home in it.
    show('Home')
    expect(navigate).not.toHaveBeenCalled()
    show('MainHome')
    // One more change of screen must not open the route a second time.
    show(route)
    await expect.poll(() => opened().map(([name]) => name)).toEqual([route])
  },
)
