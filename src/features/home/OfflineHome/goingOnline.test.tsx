/*
 * Mounts the offline home in a browser page, presses GO ONLINE and checks what reaches the server,
 * the session and the navigation. The server is replaced by answers looked up by path, and the
 * position by a mocked getLatestLocation, so each test decides where the driver is and how the
 * server replies. As a rule a test first waits until a service is shown as chosen, because the
 * press takes only services whose check has passed. The store outlives a single test, so the hooks
 * put its state back before the next one.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { RESTORE_SLICES } from '#/core/store/actions'
import { store } from '#/core/store/store'
import { findPreciseLocation, getLatestLocation } from '#/live/location/LocationService'
import { stayOutOf } from '#/live/location/queue'
import { Slack } from '#/net/reports/Slack'
import { device } from '#/platform/device'
import { phoneSwitches } from '#/platform/phoneSwitches'
import { dropNote, keepNote } from '#/platform/siteNotes'
import { answerByPath, refused } from '#/testing/answerByPath'
import { toast } from '#/testing/controls'
import { answersFor, card, expectChosen, goOnlineButton, mountHome } from '#/testing/offlineHome'
import { region, signIn } from '#/testing/session'

// With spy the real functions stay in place but can be mocked one by one, so a test replaces only
// the reading of the position.
vi.mock('#/live/location/LocationService', { spy: true })

const TAXI = 1
const FOOD = 7
const PARCEL = 8

type Position = Awaited<ReturnType<typeof getLatestLocation>>
/**
 * Only the latitude differs between the tests: 0 and 1 lie in the region of the signed-in driver,
 * 20 lies outside. The cast is needed because the other fields of a position are left out.
 */
const at = (latitude: number) => ({ latitude, longitude: 0 }) as Position

/**
 * Read once while the module loads, before a test has touched the store, so that beforeEach can
 * put this slice back.
 */
const { trip } = store.getState()

beforeEach(() => {
  store.dispatch({ type: RESTORE_SLICES, payload: { trip } })
  signIn()
  // A precise position noted just now makes a press use getLatestLocation. The last test drops
  // this note to reach findPreciseLocation instead.
  keepNote('last-precise-position', String(Date.now()))
  vi.mocked(getLatestLocation).mockResolvedValue(at(0))
})
afterEach(() => {
  vi.restoreAllMocks()
  // This is a plain field and not a spy, so restoring the mocks does not reset it.
  phoneSwitches.system = undefined
})

const session = () => store.getState().session
const spinner = page.getByRole('dialog', { name: 'Loading' })

/**
 * The body expected for change_status. The services travel as one string joined by commas, so taxi
 * and parcels become "1,8".
 */
const online = (services: string) => ({ status: 1, driver_id: 7, service_type_id: services })

test.each([
  ['a taxi and parcels', [TAXI, PARCEL], '1,8', true],
  ['food alone, for which he needs no vehicle', [FOOD], '7', false],
])('the driver goes online for %s', async (_, services, sentServices, asksForVehicle) => {
  signIn({ hasLeftWork: true })
  const { sent, asked } = answerByPath(answersFor(...services))
  const { reset } = await mountHome()
  // The first offered service is chosen without a tap: E-Hailing for [1, 8], Delivery for [7].
  // Parcels come second and need the tap below.
  await expectChosen(services[0] === FOOD ? 'Delivery' : 'E-Hailing')
  if (services.includes(PARCEL)) {
    await card('Parcel').click()
    await expectChosen('Parcel')
  }
  // He has left a queue just before he went offline, and the answer has come only now.
  stayOutOf(4)
  await goOnlineButton.click()
  await expect.poll(() => session().isOnline).toBe(true)

  expect(sent('change_status')).toEqual([online(sentServices)])
  // Food alone must not even ask for a vehicle, so the count is 0 and not merely an ignored
  // answer.
  expect(asked('vehicle/assign')).toHaveLength(asksForVehicle ? 1 : 0)
  const { HomeArray } = session()
  expect(HomeArray.map(({ service_type_id }) => service_type_id)).toEqual(services)
  expect(reset).toHaveBeenCalledExactlyOnceWith('MainHome', { selectedArray: HomeArray })
  expect(session()).toMatchObject({ queue_id: 0, left_queue_id: undefined, hasLeftWork: false })
  await expect.element(spinner).not.toBeInTheDocument()
})

test('going online takes the vehicle that the company has given the driver since the last time', async () => {
  // The session starts with vehicle 4 of type 9. The new vehicle 5 must not keep the type of the
  // old one, so that field has to be emptied too.
  signIn({ vehicle_id: 4, vehicle_type_id: 9 })
  answerByPath(answersFor(TAXI))
  await mountHome()
  await expectChosen('E-Hailing')
  await goOnlineButton.click()
  await expect.poll(() => session().isOnline).toBe(true)
  expect(session()).toMatchObject({ vehicle_id: 5, vehicle_type_id: undefined })
})

// The last column counts the calls of change_status. It is 0 where the vehicle already stops the
// driver, and 1 where the server itself says no.
test.each([
  ['without a vehicle', { 'vehicle/assign': {} }, 'Vehicle type not assigned!', 0],
  ['when his vehicle cannot be loaded', { 'vehicle/assign': refused(1, 'Try later') }, 'Try later', 0],
  ['when the server refuses', { change_status: refused(1, 'You are blocked') }, 'You are blocked', 1],
])('the driver stays offline %s, and can press again', async (_, answers, text, changes) => {
  // The answers of the row come last, so they replace the usual ones for the same path.
  const { sent } = answerByPath({ ...answersFor(TAXI), ...answers })
  const { reset } = await mountHome()
  await expectChosen('E-Hailing')
  await goOnlineButton.click()
  await expect.element(toast).toHaveTextContent(text)
  await expect.element(spinner).not.toBeInTheDocument()
  expect(sent('change_status')).toHaveLength(changes)
  expect(session()).toMatchObject({ isOnline: false })
  expect(reset).not.toHaveBeenCalled()
})

// After the notice onlineAPI empties driverLocation, so the second press has to read the position
// again and gets latitude 1. If the old value stayed, the press would judge latitude 20 once more
// and show the notice again.
test('a driver outside the region is told so, and his next press reads his position anew', async () => {
  answerByPath(answersFor(FOOD))
  vi.mocked(getLatestLocation).mockResolvedValue(at(20))
  await mountHome()
  await expectChosen('Delivery')
  await goOnlineButton.click()
  await expect.element(page.getByRole('dialog', { name: 'Out of Service Area' })).toBeVisible()
  await page.getByRole('button', { name: 'Dismiss' }).click()
  expect(session().isOnline).toBe(false)

  vi.mocked(getLatestLocation).mockResolvedValue(at(1))
  await expect.element(goOnlineButton).toBeEnabled()
  await goOnlineButton.click()
  await expect.poll(() => session().isOnline).toBe(true)
})

// The chosen service is food, code 7. The region with "7" lets him go online, the one with "1,8"
// shows the notice although he stands inside it.
test.each([
  ['serves one of them', '7', true],
  ['serves others', '1,8', false],
])('a region that %s decides for all chosen services', async (_, service_type_ids, isOnline) => {
  signIn({ opearation_region: { geofences: [{ ...region, service_type_ids }] } })
  const { sent } = answerByPath(answersFor(FOOD))
  await mountHome()
  await expectChosen('Delivery')
  await goOnlineButton.click()
  const notice = page.getByRole('dialog', { name: 'Out of Service Area' })
  if (isOnline) await expect.poll(() => sent('change_status')).toEqual([online('7')])
  else await expect.element(notice).toBeVisible()
})

test('a company without any region is reported', async () => {
  signIn({ opearation_region: undefined })
  // The mocked result also keeps the report from really being posted.
  const report = vi.spyOn(Slack, 'post').mockResolvedValue()
  answerByPath(answersFor(FOOD))
  await mountHome()
  await expectChosen('Delivery')
  await goOnlineButton.click()
  await expect.element(page.getByRole('dialog', { name: 'Out of Service Area' })).toBeVisible()
  expect(report).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ event: 'Empty Geofence' }))
})

test('GO ONLINE waits for the position and goes on by itself, or says that there is none', async () => {
  const noFix = new Error('No fix')
  // The first failure meets the reading when the home opens, the second meets the first press. The
  // third reading stays open until the test calls find.
  vi.mocked(getLatestLocation).mockRejectedValueOnce(noFix).mockRejectedValueOnce(noFix)
  let find = (_place: Position) => {}
  vi.mocked(getLatestLocation).mockImplementationOnce(
    () =>
      new Promise(resolve => {
        find = resolve
      }),
  )
  const { sent } = answerByPath(answersFor(TAXI))
  await mountHome()
  await expectChosen('E-Hailing')
  // The reading at the opening has failed silently, because nobody pressed anything yet.
  await expect.element(toast).not.toBeInTheDocument()
  await goOnlineButton.click()
  await expect.element(toast).toHaveTextContent("Can't locate you")
  await expect.element(spinner).not.toBeInTheDocument()
  await expect.element(goOnlineButton).toBeEnabled()
  await goOnlineButton.click()
  await expect.element(spinner).toBeVisible()
  expect(sent('change_status')).toEqual([])
  // The answer arrives without another press, and the services of the waiting press are sent.
  find(at(1))
  await expect.poll(() => sent('change_status')).toEqual([online('1')])
})

// The type of the trip decides both the route and the service sent. Type "1" comes as a string and
// still ends as the number 1 in HomeArray.
test.each([
  [{ id: 55, type: 2 }, 'RentalOnTrip', 2],
  [{ id: 55, type: '1' }, 'OnTrip', 1],
  [{ id: 55, type: 8 }, 'ParcelOnTrip', 8],
])('a driver with the running trip %j is led back to it', async (active_trip, route, service) => {
  signIn({ queue_id: 4, queue_no: 2, is_in_queue: true, queue_title: 'Airport' })
  // No service is offered here and nothing is pressed, so only the running trip can put the driver
  // online.
  const { sent } = answerByPath({ ...answersFor(), active_trip })
  const { reset } = await mountHome()
  await expect.poll(() => session().isOnline).toBe(true)
  expect(sent('change_status')).toEqual([online(String(service))])
  expect(reset).toHaveBeenCalledExactlyOnceWith(route, { trip: { id: 55 } })
  expect(session()).toMatchObject({
    HomeArray: [{ service_type_id: service }],
    queue_id: 0,
    queue_no: 0,
    is_in_queue: false,
    queue_title: '',
  })
})

// Food, cargo, a trip without an id and no trip at all leave the driver where he is.
test.each([{ id: 55, type: 7 }, { id: 55, type: 9 }, { type: 1 }, undefined])(
  'the running job %j does not lead the driver away from the home',
  async active_trip => {
    const { sent, asked } = answerByPath({ ...answersFor(TAXI), active_trip })
    await mountHome()
    await expectChosen('E-Hailing')
    // Without this wait the next line would pass before the running job had even been asked for.
    await expect.poll(() => asked('active_trip')).toHaveLength(1)
    expect(sent('change_status')).toEqual([])
  },
)

test.each([
  ["in an Android phone's browser", 'android', false, 'the sign before the address'],
  ['in the application on an Android phone', 'android', true, `"All sites", ${location.host}`],
  ['on an iPhone', 'ios', true, '"Safari Websites"'],
] as const)(
  '%s, a driver who may allow only his approximate position reads how to change that',
  async (_, system, isInstalled, text) => {
    phoneSwitches.system = system
    vi.spyOn(device, 'isInstalled', 'get').mockReturnValue(isInstalled)
    dropNote('last-precise-position')
    // The opening reads a rough position outside the region. The press must lead to the notice
    // about the permission and not to the one about the area.
    vi.mocked(getLatestLocation).mockResolvedValue({ ...at(20), accuracy: 2000 })
    // A search that ends with undefined stands for a phone that gives no precise position.
    const find = vi.mocked(findPreciseLocation).mockResolvedValue(undefined)
    const { sent } = answerByPath(answersFor(TAXI))
    await mountHome()
    await expectChosen('E-Hailing')
    await goOnlineButton.click()
    const notice = page.getByRole('dialog', { name: 'Location Permission' })
    await expect.element(notice).toHaveTextContent(text)
    await page.getByRole('button', { name: 'OKAY' }).click()
    await expect.element(notice).not.toBeInTheDocument()
    expect(sent('change_status')).toEqual([])

    // Nothing was stored by the failed search, so the next press searches again and goes online
    // from latitude 0.
    find.mockResolvedValue(at(0))
    await goOnlineButton.click()
    await expect.poll(() => sent('change_status')).toEqual([online('1')])
  },
)
