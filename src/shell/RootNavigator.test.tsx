/*
 * Mounts the root navigator in a browser and checks which route it starts with, how popups, chats
 * and scheduled trips get their parameters, and what reaches the analytics. A test puts the
 * pending request into the shared store and an answer into the mocked getInitialNotification
 * before it mounts, because the first route is worked out once, on mounting. From then on it moves
 * between screens through NavigationService and reads the outcome from there, from the open routes
 * or from the page.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { RunSettings } from '#/base/BuildSettings'
import { NavigationService, navigationRef } from '#/core/navigation/NavigationService'
import { setSessionField, setTripField, store } from '#/core/store/store'
import type { NewTripRequest } from '#/core/store/TripSlice'
import { firebaseAnalytics } from '#/net/reports/analytics'
import { getInitialNotification } from '#/platform/push'
import { mountNavigator } from '#/testing/mountNavigator'
import { openRoutes } from '#/testing/openRoutes'
import { loadUrgentScreens } from './onDemand'

// These components draw nothing, so nothing that the real ones do on their own can move the route
// that the tests read.
vi.mock('./SplashScreen/SplashScreen', () => ({ SplashScreen: () => null }))
vi.mock('./SideMenu/SideMenu', () => ({ SideMenu: () => null }))
vi.mock('#/features/auth/IntroScreen/IntroScreen', () => ({ IntroScreen: () => null }))
// The import stands inside the factory because vi.mock is hoisted above the imports of the file.
// The analytics test finds such a screen by a heading that carries the name of the route.
vi.mock('#/features/taxi/ScheduleMain/ScheduleMain', async () => ({
  ScheduleMain: (await import('#/testing/NamedScreen')).NamedScreen,
}))
vi.mock('#/features/home/OfflineHome/OfflineHome', async () => ({
  OfflineHome: (await import('#/testing/NamedScreen')).NamedScreen,
}))
vi.mock('#/features/home/OnlineHome/OnlineHome', async () => ({
  OnlineHome: (await import('#/testing/NamedScreen')).NamedScreen,
}))
// With spy the functions of the module keep their real code but can be given an answer test by
// test.
vi.mock('#/platform/push', { spy: true })
// Notifications is the one account route here. A test that opens another account screen has to add
// it to this object.
vi.mock('#/shell/routes/account', async () => {
  const plain = { screen: (await import('#/testing/NamedScreen')).NamedScreen }
  return { accountRoutes: { Notifications: plain } }
})

/**
 * The id 4 tells this request from the later one with id 5 in the popup test.
 */
const body = { details: { id: 4 } }
/**
 * The trip id is text, and it is still text when it arrives as the id of a trip in the reminder
 * test.
 */
const opening = (type: string) => ({ data: { type, tripId: '31' } })

// The tests share one store, so each begins online and without a request. A test that needs
// something else dispatches it afterwards.
beforeEach(() => {
  store.dispatch(setTripField('newTripRequest', {}))
  store.dispatch(setSessionField('isOnline', true))
})

// Drops the prepared answer, so that the notification of one test does not decide the first route
// of the next.
afterEach(() => vi.mocked(getInitialNotification).mockReset())

// The cases fix the order of precedence. A request with a body beats a tapped chat (type 9 gives
// CargoNewRequest), and type 3 with a body starts at the splash and still keeps the chat from
// opening. Type 1 without a body does not count as pending, so there the chat wins. Type 8 leads
// to two screens, depending on isReminder.
test.each([
  [{ type: 1, body }, null, 'NewRequestScreen'],
  [{ type: 8, body, isReminder: true }, null, 'ParcelScheduleReminder'],
  [{ type: 2, body }, null, 'RentalNewRequest'],
  [{ type: 8, body }, null, 'ParcelNewRequest'],
  [{ type: 9, body }, opening('chat'), 'CargoNewRequest'],
  [{ type: 7, body }, null, 'FoodNewRequest'],
  [{ type: 3, body }, opening('chat'), 'Splash'],
  [{ type: 1 }, opening('chat'), 'Chat'],
  [{}, opening('admin'), 'Notifications'],
  [{}, opening('parcel_broadcast'), 'Splash'],
  [{}, null, 'Splash'],
])(
  'with the pending request %j and the notification %j the first route is %s',
  async (request, message, name) => {
    store.dispatch(setTripField('newTripRequest', request as NewTripRequest))
    vi.mocked(getInitialNotification).mockResolvedValue(message)
    await mountNavigator()
    // The name of the open route would not show a second route lying beneath it, so the length is
    // checked too.
    expect(navigationRef.getRootState()?.routes).toHaveLength(1)
    expect(NavigationService.getRoute()?.name).toBe(name)
  },
)

// The same chat notification opens Chat for a driver who is online, as the table above shows.
test('a driver who is offline starts at the splash, whatever notification he has tapped', async () => {
  store.dispatch(setSessionField('isOnline', false))
  vi.mocked(getInitialNotification).mockResolvedValue(opening('chat'))
  await mountNavigator()
  expect(NavigationService.getRoute()?.name).toBe('Splash')
})

// The navigator treats a rejection like no notification. If it did not catch the error, it would
// never get a first route and would go on drawing nothing.
test('the application also starts if it cannot find out which notification was tapped', async () => {
  vi.mocked(getInitialNotification).mockRejectedValue(new Error('No push service'))
  await mountNavigator()
  expect(NavigationService.getRoute()?.name).toBe('Splash')
})

test('a request popup starts with the request that is pending when it opens', async () => {
  store.dispatch(setTripField('newTripRequest', { type: 1, body }))
  vi.mocked(getInitialNotification).mockResolvedValue(null)
  await mountNavigator()
  // The route was opened without parameters of its own, so the body can only come from the initial
  // parameters that the navigator takes from the store.
  expect(NavigationService.getRoute()?.params).toEqual({ body })

  const next = { details: { id: 5 } }
  store.dispatch(setTripField('newTripRequest', { type: 8, body: next }))
  // Initial parameters are merged in when a route is created. A replace made before the navigator
  // has drawn the new request would keep the old body, so each poll replaces the popup again
  // instead of just reading it.
  const reopen = () => {
    NavigationService.replace('ParcelNewRequest', { nextTrip: true } as never)
    return NavigationService.getRoute()?.params
  }
  await expect.poll(reopen).toEqual({ body: next, nextTrip: true })
})

test('the back button does not close a request that is still being drawn', async () => {
  // This puts Notifications beneath the popup, so that going back would have somewhere to go.
  vi.mocked(getInitialNotification).mockResolvedValue(opening('admin'))
  await mountNavigator()
  NavigationService.push('FoodNewRequest', { body } as never)
  // Escape acts as the back button here. It is sent right after the push, without waiting, so the
  // popup has had no time to add a handler of its own.
  document.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape' }))
  // One frame gives a wrongly closed popup time to disappear. Without it the check could pass too
  // early.
  await new Promise(requestAnimationFrame)
  expect(NavigationService.getRoute()?.name).toBe('FoodNewRequest')
})

test('a tapped reminder hands its trip to the screen of the scheduled trip, not to the first route', async () => {
  vi.mocked(getInitialNotification).mockResolvedValue(opening('Sreminder'))
  await mountNavigator()
  expect(NavigationService.getRoute()).toMatchObject({ name: 'ScheduleMain' })
  // The parameters hold the page alone: the trip is missing here on purpose, as the next screen
  // gets it.
  await expect.poll(() => NavigationService.getRoute()?.params).toEqual({ page: 1 })
  // Pushed without parameters, so the trip with the id '31' must come from the notification,
  // through the initial parameters of this route.
  NavigationService.push('UpcomingNormalOnTrip')
  expect(NavigationService.getRoute()?.params).toEqual({ trip: { id: '31' } })
})

test('the chat of another job opens above the first chat, which keeps the text that was typed', async () => {
  await mountNavigator()
  const chats = () => openRoutes()?.filter(name => name === 'Chat')
  const field = page.getByRole('textbox', { name: 'Type Here' })
  // The trip id is the number 31 here and the text '31' further down. Both have to mean the same
  // chat, or a third one would open.
  NavigationService.navigate('Chat', { tripId: 31, userId: 9 })
  await field.fill('At the gate')
  NavigationService.navigate('Chat', { tripId: 32, userId: 8 })
  await expect.poll(chats).toHaveLength(2)
  await expect.element(field.last()).toHaveValue('')
  // Going back to the first chat removes the second, so the count falls from 2 to 1. The typed
  // text shows that the first screen stayed mounted all the time.
  NavigationService.navigate('Chat', { tripId: '31' })
  await expect.poll(chats).toHaveLength(1)
  await expect.element(field).toHaveValue('At the gate')
})

test('each screen is reported to the analytics once, when it comes to the front', async () => {
  const sent = vi.spyOn(globalThis, 'fetch').mockImplementation(async () => new Response())
  // Before the analytics are initialised a report must not send anything.
  firebaseAnalytics.logScreenTracking('Splash')
  expect(sent).not.toHaveBeenCalled()
  await firebaseAnalytics.initFirebaseAnalytics()
  // Forgets the requests of the initialisation, so that only reports of screens are counted below.
  sent.mockClear()
  // Other requests pass through fetch as well, so the calls are filtered by address before the
  // screen name is read from the body.
  const reported = () =>
    sent.mock.calls
      .filter(([address]) => address === RunSettings.ANALYTICS_URL)
      .map(([, request]) => JSON.parse(String(request?.body)).params.screen_name)

  vi.mocked(getInitialNotification).mockResolvedValue(null)
  // The screens are loaded before mounting, so that their imports do not delay the moves below.
  loadUrgentScreens()
  await vi.dynamicImportSettled()
  await mountNavigator()
  NavigationService.reset('Home', { screen: 'MainHome' })
  await expect.element(page.getByRole('heading', { name: 'MainHome' })).toBeVisible()
  // This changes only the parameters of the open screen. Its name stays the same, so no report
  // follows.
  NavigationService.navigate('MainHome', { service_type: 8 })
  NavigationService.push('ScheduleMain')
  await expect.element(page.getByRole('heading', { name: 'ScheduleMain' })).toBeVisible()
  // A second ScheduleMain above the first has the same name as the screen before it and is not
  // reported either.
  NavigationService.push('ScheduleMain')
  NavigationService.navigate('MainHome')
  await expect.element(page.getByRole('heading', { name: 'MainHome' })).toBeVisible()

  // Five moves lead to three reports. The splash is missing because the navigator reports on
  // changes of state, not on its first drawing.
  await expect.poll(reported).toEqual(['MainHome', 'ScheduleMain', 'MainHome'])
  sent.mockRestore()
})

test('a long screen scrolls if the application fills the page, as on a phone', async () => {
  // The application fills the page only if the body has no margin.
  document.body.style.margin = '0'
  await mountNavigator()
  NavigationService.navigate('SelectCountry')
  const row = page.getByText('Afghanistan')
  await expect.element(row).toBeVisible()
  // The navigator measures the page once it has drawn.
  await new Promise(requestAnimationFrame)
  // Climbs from the row to the nearest ancestor that scrolls. If there is none, list ends as null
  // and the comparison below fails.
  let list: Element | null = row.element()
  while (list && getComputedStyle(list).overflowY !== 'auto') list = list.parentElement
  // A list that had grown with its content would be higher than the window, and the page would cut
  // it off.
  expect(list?.clientHeight).toBeLessThan(innerHeight)
  document.body.style.margin = ''
})
