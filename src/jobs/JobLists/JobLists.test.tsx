/*
 * Mounts the job panels of five services in a browser and checks that their lists keep up with the
 * server, the event bus, the phone's own store and the driver's moves between tabs and screens. A
 * typical test signs in, lays out the server's answers by path, mounts a panel, turns to a tab and
 * waits for the first rows. It then changes what the server will say and gives the trigger, in
 * that order, because a reload asks as soon as it is triggered. Tests about slow records hold the
 * answers back and move a fake clock past the list's waiting time.
 */
import type { ComponentType } from 'react'
import { AppState } from 'react-native'
import { afterEach, expect, onTestFinished, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { EventBus } from '#/core/EventBus'
import type { EventBusKey } from '#/core/EventBusKeys'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { RouteName } from '#/core/navigation/RouteParams'
import { setTripField, store } from '#/core/store/store'
import { CargoHomePanel } from '#/features/cargo/CargoHomeUI'
import { FoodOrderTabs } from '#/features/food/FoodOrderTabs/FoodOrderTabs'
import { ParcelHomePanel } from '#/features/parcel/ParcelHome/ParcelHomeUI'
import { RentalHomePanel } from '#/features/rental/RentalHome/RentalHomeUI'
import { ScheduleMain } from '#/features/taxi/ScheduleMain/ScheduleMain'
import { dropJob } from '#/live/inHand/heldJobs'
import { listJob } from '#/live/inHand/listedJobs'
import { handleRedirection } from '#/live/notifications/handleRedirection'
import { restoreNotice, tell } from '#/live/notifications/notices'
import { sendNotification } from '#/live/notifications/PushNotificationHandler'
import { followScriptErrors } from '#/platform/scriptErrors'
import { answerByPath, lost, refused } from '#/testing/answerByPath'
import { button } from '#/testing/controls'
import { heldAnswers } from '#/testing/heldAnswers'
import { mountScreen } from '#/testing/mount'
import { closeRequest } from '#/testing/openRoutes'
import { signIn } from '#/testing/session'

vi.mock('#/live/channel/LiveChannelService', () => import('#/testing/liveChannel'))
// With `spy` the real functions still run and their calls are recorded, so a test can tell whether
// a notification was sent.
vi.mock('#/live/notifications/PushNotificationHandler', { spy: true })

// Puts back what the tests spy on, such as `AppState.currentState` and `NavigationService.reset`.
// Otherwise a phone left in the background would carry over into the next test.
afterEach(() => vi.restoreAllMocks())

const number = 2051
/**
 * One record holds the number under the field names of the different services, so the same object
 * can be a row in any of these lists. The id 51 differs from the number 2051, so a card that
 * showed the id would not be found.
 */
const job = {
  id: 51,
  trip_number: number,
  parcel_number: number,
  cargo_number: number,
  order_number: number,
}

// The last two columns are the path that the list asks, and the key of the reply under which its
// rows stand.
test.each<[EventBusKey, string, RouteName, ComponentType<never>, string, string]>([
  ['onUserCancel', 'My Jobs', 'ScheduleMain', ScheduleMain, 'trip/scheduled', 'trips'],
  ['RTonAdminCancel', 'My Jobs', 'RentalHomeUI', RentalHomePanel, 'rental/scheduled', 'upcoming'],
  ['DLonUserCancel', 'My Order', 'ParcelHomeUI', ParcelHomePanel, 'parcel/scheduled', 'parcels'],
  ['CRonAdminCancel', 'My Order', 'CargoHomeUI', CargoHomePanel, 'cargo/scheduled', 'cargos'],
  ['DELonVendorCancel', 'My Order', 'FoodOrderTabs', FoodOrderTabs, 'order/list', 'current_orders'],
])('%s removes the cancelled job from "%s" of %s', async (event, tab, name, screen, path, rows) => {
  signIn({ isOnline: true })
  let jobs = [job]
  // The answer is a function, so each request reads `jobs` afresh. A plain object would hold on to
  // the first array after `jobs` is assigned again.
  answerByPath({ [path]: () => ({ [rows]: jobs }) })
  await mountScreen(name, screen)
  await page.getByRole('tab', { name: tab }).click()
  const row = page.getByText(`#${number}`)
  await expect.element(row).toBeVisible()
  // The list must be empty before the event is posted. The event names no job, so the row can go
  // only because the list asks again.
  jobs = []
  EventBus.post(event, {})
  await expect.element(row).not.toBeInTheDocument()
})

test.each<[string, RouteName, ComponentType<never>, string, string]>([
  ['New Jobs', 'ScheduleMain', ScheduleMain, 'trip', 'trips'],
  ['New Jobs', 'RentalHomeUI', RentalHomePanel, 'rental', 'broadcast_trips'],
  ['New Order', 'ParcelHomeUI', ParcelHomePanel, 'parcel', 'parcels'],
  ['New Order', 'CargoHomeUI', CargoHomePanel, 'cargo', 'cargos'],
])(
  'from "%s" of %s the driver can accept one job at a time, and one that he does not get disappears',
  async (tab, name, screen, path, rows) => {
    signIn({ isOnline: true })
    const open = { ...job, parcel_status: 1, cargo_status: 1 }
    const other = { ...open, id: 52, trip_number: 2052, parcel_number: 2052, cargo_number: 2052 }
    let jobs = [open, other]
    // Left open to keep the accept under way while the two buttons are compared.
    const answer = Promise.withResolvers<object>()
    answerByPath({
      [`${path}/upcoming`]: () => ({ [rows]: jobs }),
      [`${path}/51`]: () => answer.promise,
      'vehicle/assign': { vehicle_type_id: 3 },
    })
    await mountScreen(name, screen)
    await page.getByRole('tab', { name: tab }).click()
    const card = page.getByRole('article', { name: `#${number}` })
    const accept = card.getByRole('button', { name: 'ACCEPT REQUEST' })
    const acceptOther = page
      .getByRole('article', { name: '#2052' })
      .getByRole('button', { name: 'ACCEPT REQUEST' })
    await accept.click()
    await expect.element(accept).toHaveAttribute('aria-busy', 'true')
    await expect.element(acceptOther).toBeDisabled()
    // Must come before the refusal: `takeListedJob` reloads the list as soon as the job turns out
    // not to be his, and that reload would bring job 51 back.
    jobs = [other]
    answer.resolve(refused(2004))
    await expect.element(card).not.toBeInTheDocument()
    // The refusal also clears the job being asked for, which had disabled this button.
    await expect.element(acceptOther).toBeEnabled()
  },
)

test.each<[number, RouteName, ComponentType<never>, own: string, other: string]>([
  [1, 'ScheduleMain', ScheduleMain, 'My Jobs', 'New Jobs'],
  [2, 'RentalHomeUI', RentalHomePanel, 'My Jobs', 'New Jobs'],
  [8, 'ParcelHomeUI', ParcelHomePanel, 'My Order', 'New Order'],
  [9, 'CargoHomeUI', CargoHomePanel, 'My Order', 'New Order'],
  [7, 'FoodOrderTabs', FoodOrderTabs, 'My Order', 'New Order'],
])(
  'the notice of a new job of service %i stays until the driver has seen the list that shows it',
  async (type, name, screen, own, other) => {
    signIn({ isOnline: true })
    answerByPath({})
    await mountScreen(name, screen)
    // Waits until the tab is marked as selected, so that the next step does not run against the
    // tab before it.
    const turnTo = async (tab: string) => {
      await page.getByRole('tab', { name: tab }).click()
      await expect.element(page.getByRole('tab', { name: tab })).toHaveAttribute('aria-selected', 'true')
    }
    // Only these two functions are faked, and their clock also runs along with real time. Waits in
    // the app still end by themselves, while the test can jump ahead.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true })
    onTestFinished(() => void vi.useRealTimers())
    // Gives a delayed end of the notice ten seconds to happen, then forgets earlier notifications
    // and asks for this notice again. True means that it still stood, as it was sent once more.
    const isToldAfterGlance = () => {
      vi.advanceTimersByTime(10_000)
      vi.mocked(sendNotification).mockClear()
      restoreNotice(`given/${type}/43`)
      return vi.mocked(sendNotification).mock.calls.length > 0
    }
    // Opening the own list first matters: `ServiceTabs` keeps it mounted but hidden afterwards.
    // The notice must outlast a list that exists out of sight.
    await turnTo(own)
    await turnTo(other)
    tell({ topic: 'given', job: { id: 43, type } })
    expect(isToldAfterGlance()).toBe(true)

    // Now the right tab is in front, but the phone is in the background, so the driver has still
    // seen nothing.
    const phone = vi.spyOn(AppState, 'currentState', 'get').mockReturnValue('background')
    await turnTo(own)
    expect(isToldAfterGlance()).toBe(true)
    // The opposite case: the phone comes to the front, but another screen covers the list and
    // takes its focus.
    NavigationService.reset('NewRequestScreen', { body: { trip: { trip_id: 51 } } })
    await expect.element(page.getByText('The screen NewRequestScreen')).toBeVisible()
    phone.mockReturnValue('active')
    // The mocked getter announces nothing by itself, so this event tells the listeners that the
    // state has changed.
    document.dispatchEvent(new Event('visibilitychange'))
    expect(isToldAfterGlance()).toBe(true)

    // Tab, screen and phone are now all in front together, and that ends the notice.
    closeRequest()
    await expect.element(page.getByText('The screen NewRequestScreen')).not.toBeInTheDocument()
    expect(isToldAfterGlance()).toBe(false)
  },
)

test.each<[string, RouteName, ComponentType<never>, string, string, string]>([
  ['broadcast', 'ScheduleMain', ScheduleMain, 'New Jobs', 'trip/upcoming', 'trips'],
  ['delivery_broadcast', 'FoodOrderTabs', FoodOrderTabs, 'New Order', 'order/broadcast', 'orders'],
])(
  'a tap on "%s" shows the new job although %s is open already, on either tab',
  async (type, name, screen, tab, path, rows) => {
    signIn({ isOnline: true })
    const jobs: object[] = []
    answerByPath({ [path]: () => ({ [rows]: jobs }), 'vehicle/assign': { vehicle_type_id: 3 } })
    await mountScreen(name, screen)
    await page.getByRole('tab', { name: tab }).click()
    // Seeing the empty list proves that the first answer is in. Otherwise job 2051 could arrive
    // with the first load, and the tap would prove nothing.
    await expect.element(page.getByText(/^No (Upcoming Trips|New Orders)$/)).toBeVisible()
    jobs.push(job)
    handleRedirection({ data: { type } })
    await expect.element(page.getByText('#2051')).toBeVisible()

    // The second tap starts from the other tab. A hidden panel is not visible, so #2052 shows only
    // if the tap both reloads the list and turns back to it.
    await page.getByRole('tab', { name: 'My' }).click()
    jobs.push({ id: 52, trip_number: 2052, order_number: 2052 })
    handleRedirection({ data: { type } })
    await expect.element(page.getByText('#2052')).toBeVisible()
  },
)

test('a booking that the driver has accepted from its request shows in the list beneath', async () => {
  signIn({ isOnline: true })
  const upcoming: object[] = []
  answerByPath({ 'rental/scheduled': () => ({ upcoming }) })
  await mountScreen('RentalHomeUI', RentalHomePanel)
  await page.getByRole('tab', { name: 'My Jobs' }).click()
  await expect.element(page.getByText('No Scheduled Trips')).toBeVisible()
  NavigationService.reset('NewRequestScreen', { body: { trip: { trip_id: 51 } } })
  await expect.element(page.getByText('The screen NewRequestScreen')).toBeVisible()
  // Added while the request covers the list, and no event is posted. The row can come only from
  // the reload on return.
  upcoming.push(job)
  closeRequest()
  await expect.element(page.getByText(`#${number}`)).toBeVisible()
})

test('cargo under way stands above the bookings, though the server lists only the bookings', async () => {
  signIn({ isOnline: true })
  // The phone knows load 52 from here; the answer for `cargo/scheduled` leaves it out, so
  // `withJobs` has to add it.
  listJob({ id: 52, type: 9, status: 5 })
  const load = { id: 52, cargo_number: 2052, cargo_status: 5, driver_id: 7 }
  // A booking may come without a status, and can be started all the same.
  const booked = { ...job, cargo_status: null }
  answerByPath({ 'cargo/scheduled': { cargos: [booked] }, 'cargo/52': { cargo: load } })
  await mountScreen('CargoHomeUI', CargoHomePanel)
  // Reads the labels in document order, since finding both cards would not show which one stands
  // above.
  await expect
    .poll(() =>
      page
        .getByRole('article')
        .elements()
        .map(card => card.getAttribute('aria-label')),
    )
    .toEqual(['#2052', '#2051'])
  await expect.element(button('START')).toBeEnabled()
})

test.each([
  ['the server refuses', refused(5555)],
  ['the server does not answer for', lost],
])(
  'a load whose record %s does not hide the others, and the driver can go on with it',
  async (_what, answer) => {
    signIn({ isOnline: true })
    store.dispatch(setTripField('listedJobs', [{ id: 53, type: 9, status: 5 }]))
    const started = vi.spyOn(NavigationService, 'reset')
    answerByPath({ 'cargo/scheduled': { cargos: [{ ...job, cargo_status: 3 }] }, 'cargo/53': answer })
    await mountScreen('CargoHomeUI', CargoHomePanel)
    await expect.element(page.getByText(`#${number}`)).toBeVisible()
    await button('CONTINUE DELIVERY').click()
    // Without a record the screen gets the bare id. The status 5 in the store is the one the phone
    // held, as `ownRow` falls back to `job.status`.
    expect(started).toHaveBeenCalledWith('CargoOnTrip', { trip: { id: 53 } })
    expect(store.getState().trip.trip).toMatchObject({ id: 53, cargo_status: 5 })
  },
)

/**
 * Repeats the address in several shapes, so that one helper can fill the records of all four
 * services below.
 */
const inFull = (address: string) => ({
  driver_id: 7,
  pickup_location: address,
  location_info: { pickup_location_name: address },
  locations: { pickup_location: { address } },
})

test.each<
  [RouteName, ComponentType<never>, string, type: number, path: string, record: string, over: object]
>([
  ['ScheduleMain', ScheduleMain, 'My Jobs', 1, 'trip', 'trip', { trip_status: 8 }],
  ['RentalHomeUI', RentalHomePanel, 'My Jobs', 2, 'rental', 'trip', { status: 8 }],
  ['ParcelHomeUI', ParcelHomePanel, 'My Order', 8, 'parcel', 'parcel', { parcel_status: 8 }],
  ['CargoHomeUI', CargoHomePanel, 'My Order', 9, 'cargo', 'cargo', { cargo_status: 8 }],
])(
  'in a weak network a row of %s shows what comes late, and keeps it until the job is over',
  async (name, screen, tab, type, path, record, over) => {
    signIn({ isOnline: true })
    // The ids are built from the type, so parcels (8) get 801 and 802 and the services do not
    // share jobs.
    const [first, second] = [
      { id: type * 100 + 1, type, status: 3 },
      { id: type * 100 + 2, type, status: 3 },
    ]
    // Cargo keeps its jobs in `listedJobs`, the others in `nextTrip` and `furtherTrips`. The
    // unused places are emptied too, so that nothing from an earlier row of the table stays in the
    // store.
    store.dispatch(setTripField('listedJobs', type === 9 ? [first, second] : []))
    store.dispatch(setTripField('nextTrip', type === 9 ? {} : first))
    store.dispatch(setTripField('furtherTrips', type === 9 ? [] : [second]))
    const [late, prompt] = [heldAnswers<object>(), heldAnswers<object>()]
    answerByPath({
      [`${path}/${first.id}`]: late.ask,
      [`${path}/${second.id}`]: prompt.ask,
      [`${path}/scheduled`]: {},
    })
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true })
    onTestFinished(() => void vi.useRealTimers())
    const [quay, mill] = [page.getByText('3 Quay').first(), page.getByText('4 Mill Lane').first()]

    await mountScreen(name, screen)
    await page.getByRole('tab', { name: tab }).click()
    await prompt.give(0, { [record]: inFull('4 Mill Lane') })
    // The list waits for both records, but for 3000 ms at most. After that it shows the second row
    // in full and the first with what the phone knows.
    await vi.advanceTimersByTimeAsync(3000)
    await expect.element(mill).toBeVisible()
    // The page is already shown, so this answer reaches the row through `changeRows`.
    await late.give(0, { [record]: inFull('3 Quay') })
    await expect.element(quay).toBeVisible()

    // Asks for both records again and leaves them unanswered. The rows must stand on the answers
    // kept from the first round, even after the new wait has run out.
    EventBus.post('catch_up', {})
    await expect.element(quay).toBeVisible()
    await vi.advanceTimersByTimeAsync(3000)
    await expect.element(quay).toBeVisible()
    await expect.element(mill).toBeVisible()
    // The second question about the first job now says that it is over, so its row goes. The
    // second job's new question stays open, and its row remains.
    await late.give(1, { [record]: { ...inFull('3 Quay'), ...over } })
    await expect.element(quay).not.toBeInTheDocument()
    await expect.element(mill).toBeVisible()
  },
)

test('a load that the driver has lost and got again shows in his list before its record comes', async () => {
  signIn({ isOnline: true })
  const load = { id: 901, type: 9, status: 3 }
  const records = heldAnswers<object>()
  const server = answerByPath({ 'cargo/901': records.ask, 'cargo/scheduled': {} })
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true })
  onTestFinished(() => void vi.useRealTimers())
  store.dispatch(setTripField('listedJobs', [load]))
  await mountScreen('CargoHomeUI', CargoHomePanel)
  await page.getByRole('tab', { name: 'My Order' }).click()
  // The record names another driver, so the stored answer keeps the load out of the list.
  await records.give(0, { cargo: { driver_id: 8, cargo_status: 3 } })
  await expect.element(page.getByText('No Scheduled Trips')).toBeVisible()
  // Losing the load has to delete that stored answer. If it stayed, `ownRow` would go on returning
  // no row until a new record came.
  dropJob(load)
  listJob(load)
  EventBus.post('catch_up', {})
  // The second request must be out before the clock moves, or the 3000 ms would pass before the
  // list began to wait. Its answer is never given, so the card rests on the phone's data alone.
  await expect.poll(() => server.asked('cargo/901')).toHaveLength(2)
  await vi.advanceTimersByTimeAsync(3000)
  await expect.element(page.getByRole('article')).toBeVisible()
})

/** An object in place of a text. React cannot draw it. */
const strange = { a: 1 }

// The last column is spread over an otherwise plain record, putting an object where a text or a
// list is expected.
test.each<[string, RouteName, ComponentType<never>, string, string, object]>([
  ['New Jobs', 'ScheduleMain', ScheduleMain, 'trip/upcoming', 'trips', { pickup_location: strange }],
  ['New Jobs', 'ScheduleMain', ScheduleMain, 'trip/upcoming', 'trips', { way_points: strange }],
  [
    'My Order',
    'ParcelHomeUI',
    ParcelHomePanel,
    'parcel/scheduled',
    'parcels',
    { package_details: { package_type: strange } },
  ],
])(
  'in "%s" of %s a job with a broken record still shows, and so do the others',
  async (tab, name, screen, path, rows, fields) => {
    signIn({ isOnline: true })
    vi.spyOn(console, 'error').mockReturnValue()
    const tellOperators = vi.fn()
    // `followScriptErrors` returns the function that ends it, which is handed on to run when the
    // test finishes.
    onTestFinished(followScriptErrors(tellOperators))
    const bad = { id: 51, trip_number: 51, parcel_number: 51, ...fields }
    answerByPath({ [path]: { [rows]: [bad, { ...job, id: 52 }] }, 'vehicle/assign': {} })
    await mountScreen(name, screen)
    await page.getByRole('tab', { name: tab }).click()
    await expect.element(page.getByText(`#${number}`)).toBeVisible()
    await expect.element(page.getByText('#51').first()).toBeVisible()
    // Showing both cards is not enough: the broken field must also not surface as a script error.
    expect(tellOperators).not.toHaveBeenCalled()
  },
)
