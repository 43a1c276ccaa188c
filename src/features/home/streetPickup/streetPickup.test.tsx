/*
 * Takes street pickups, bookings by token and trips with an estimate from the driver's press to
 * the trip's screen, and checks what was sent on the way. `answers` holds the replies with which a
 * plain start succeeds; a test overrides single paths to make a step fail, hang or be overtaken by
 * another job. Such a job is put in hand with `holdJob`, often from within a reply, because the
 * order of the two events is what matters. Trips in hand live in the store, so the current one is
 * emptied before each test.
 */
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { setSessionField, setTripField, store } from '#/core/store/store'
import { ScanQrToken } from '#/features/home/ScanQrToken/ScanQrToken'
import { StreetPickUpInfo } from '#/features/home/StreetPickUpInfo/StreetPickUpInfo'
import { StreetPickupTrip } from '#/features/home/StreetPickupTrip/StreetPickupTrip'
import { StartButtons } from '#/features/home/TaxiHome/StartButtons'
import { dropJob, holdJob } from '#/live/inHand/heldJobs'
import { listJob } from '#/live/inHand/listedJobs'
import { AwsUtils } from '#/platform/AwsUtils'
import { type Position, positionService } from '#/platform/position'
import { scanQrCodes } from '#/platform/qrScanner'
import { answerByPath, lost, refused } from '#/testing/answerByPath'
import { button, toast } from '#/testing/controls'
import { Elsewhere, mountStack } from '#/testing/mount'
import { closeRequest } from '#/testing/openRoutes'
import { configOf, region, signIn } from '#/testing/session'
import { Snackbar } from '#/ui/dialogs/Snackbar'
import { openStreetTrip } from './startStreetPickup'
import { streetPickupClicked } from './streetPickupClicked'

// No camera is used. The tests take the handler for codes and the abort signal from the arguments
// of this mock.
vi.mock('#/platform/qrScanner', () => ({ scanQrCodes: vi.fn(async () => ({ setTorch() {} })) }))
// The rest of the module stays real. The position is read through `positionService` at each call,
// so a test can change or reject it with a spy.
vi.mock('#/live/location/LocationService', async original => ({
  ...(await original<object>()),
  getLatestLocation: () => positionService.read(),
}))

const here = { latitude: 1, longitude: 2 }
/**
 * Types with id 0 or without the active flag "Y" are not offered, so a list of types 0, 4 and an
 * inactive 6 counts as one offer.
 */
const type = (vehicle_type_id: number, is_active = 'Y') => ({
  vehicle_type_id,
  title: `Type ${vehicle_type_id}`,
  is_active,
  is_default: 'N',
})

/**
 * The type's own surge goes before the general one, and 0 counts as none: a direct start with type
 * 3 gets multiplier 1.5 from the general part but a flat price of 2 from its own. Type 4 has no
 * entry and gets 1.5 and 9. The id is text, while the assigned type is the number 3.
 */
const pricing = {
  cab_type_list: [
    {
      id: '3',
      pricing: { calculation_method: 2, base_fare: 4, minimum_fare: 5 },
      zone_price_model: { base_fare: '6', minimum_fare: '0' },
      final_fare: { amount: '10', tax_amount: '2' },
      surge_price: { multiplier: 0, flat_price: 2 },
    },
  ],
  surge_price: { multiplier: 1.5, flat_price: 9 },
}

const answers = {
  vehicle_types: { vehicle_type_list: [type(0), type(4), type(6, 'N')] },
  'trip/pricing': pricing,
  manual_start: { id: 77 },
}

/**
 * The fields that are the same in the starts compared in full. Type, prices and passenger are
 * added by each test.
 */
const always = {
  driver_id: 7,
  pickup_location: 'Elm Street',
  pickup_latitude: 1,
  pickup_longitude: 2,
  payment_mode: 1,
  vehicle_id: 5,
  est_distance: 0,
  est_time: 0,
}

/**
 * Polls, because the screen opens only after several answers. Other params of the route are not
 * compared.
 */
const expectTrip = (params: object) =>
  expect.poll(() => NavigationService.getRoute()).toMatchObject({ name: 'OnTrip', params })

beforeEach(async () => {
  // A ride left in hand would make the driver busy, and then no start would be sent.
  store.dispatch(setTripField('currentTrip', {}))
  // Vehicle 5 and type 3 are what the starts must carry if the driver chooses nothing. Zone 12 is
  // expected in the trip with an estimate.
  signIn({
    vehicle_id: 5,
    activeServices: [{ service_type_id: 1, primary_vehicle_type_id: 3 }],
    current_location: { region: here },
    company_config: configOf(),
    zone_models: { zone: [{ zone_id: 12, geofence_area: region.geoData }] },
  })
  vi.spyOn(positionService, 'read').mockResolvedValue(here as Position)
  vi.spyOn(AwsUtils, 'getAddress').mockResolvedValue({ address: 'Elm Street' })
  // `Elsewhere` fills the two routes whose choice the tests report themselves, by calling
  // `onSelect`.
  await mountStack({
    Home: StartButtons,
    StreetPickUpInfo,
    StreetPickupTrip,
    ScanQrToken,
    SelectLocation: Elsewhere,
    SelectCountry: Elsewhere,
  })
})

afterEach(() => vi.restoreAllMocks())

test.each([
  [
    'if only one type is offered, the trip starts with the assigned one',
    [type(0), type(4), type(6, 'N')],
    { vehicle_type_id: 3, price_type: 2, surge_flat: 2 },
  ],
  [
    'if several types are offered, the first is marked, even without a price',
    [type(4), type(3)],
    { vehicle_type_id: 4, surge_flat: 9 },
  ],
])('%s', async (_, vehicle_type_list, expected) => {
  const server = answerByPath({ ...answers, vehicle_types: { vehicle_type_list } })
  streetPickupClicked()
  await button('TAP TO START').click()
  // Only with two offers does a sheet ask for the type. Nothing is chosen in it, so the first type
  // must be marked already.
  if (vehicle_type_list.length === 2) await button('SUBMIT').click()

  await expectTrip({ trip: { id: 77 } })
  // In the second case type 4 has no price, so `price_type` is undefined, which `toEqual` treats
  // like a missing field.
  expect(server.sent('manual_start')).toEqual([{ ...always, surge_multiplier: 1.5, ...expected }])
})

test.each([
  [
    'no position',
    () => vi.mocked(positionService.read).mockRejectedValue(new Error()),
    {},
    "Can't locate you",
  ],
  [
    'no vehicle',
    () => store.dispatch(setSessionField('vehicle_id', undefined)),
    { 'vehicle/assign': {} },
    'Vehicle type not assigned',
  ],
  [
    'a vehicle that could not be loaded',
    () => store.dispatch(setSessionField('vehicle_id', undefined)),
    { 'vehicle/assign': lost },
    'Something went wrong',
  ],
  ['no prices', () => {}, { 'trip/pricing': {} }, 'Something went wrong'],
  ['a refusal', () => {}, { manual_start: refused(9, 'Not here') }, 'Not here'],
])('%s ends the start with its reason', async (_, prepare, others, reason) => {
  answerByPath({ ...answers, ...others })
  // Without a vehicle in the session the server is asked for it. An empty answer means that none
  // is assigned; a lost one rejects, and the driver reads the general message instead.
  prepare()
  streetPickupClicked()
  await button('TAP TO START').click()

  await expect.element(toast).toHaveTextContent(reason)
  // The spinner must go as well, or it would keep the driver from trying again.
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
  expect(NavigationService.getRoute()?.name).toBe('Home')
})

test.each([
  ['answers', lost],
  ['no longer names the trip before', { id: 76, type: 1 }],
])('a trip whose start got no reply is looked for until the server %s', async (_, reply) => {
  store.dispatch(setSessionField('isOnline', true))
  store.dispatch(setSessionField('is_logged_in', true))
  // Once dropped, trip 76 counts as gone. A server that still names it has not caught up, so the
  // phone must ask again instead of opening it.
  dropJob({ id: 76, type: 1 })
  // The first two questions get the useless reply and only the third names the new trip, so a
  // single repetition would not be enough.
  const replies = [reply, reply, { id: 77, type: 1 }]
  answerByPath({ ...answers, manual_start: lost, active_trip: () => replies.shift() })
  streetPickupClicked()
  await button('TAP TO START').click()
  await expect
    .poll(() => NavigationService.getRoute())
    .toMatchObject({ name: 'OnTrip', params: { trip: { id: 77 } } })
})

// Each pair names the press, counted from 0, and its answer. The pairs stand in the order in which
// the answers arrive.
test.each<[string, trip: number, ...answers: [press: number, answer: object][]]>([
  ['the answer to the second press', 91, [1, { id: 91 }], [0, refused(-1, 'You are on a trip already')]],
  ['the late answer to the first press', 92, [0, { id: 92 }], [1, refused(-1, 'You are on a trip already')]],
  ['the second press, though a slow server has begun two', 93, [1, { id: 93 }], [0, { id: 94 }]],
])('a driver whose start hangs presses again, and %s opens his one trip', async (_, id, ...given) => {
  store.dispatch(setSessionField('isOnline', true))
  // Keeps each start open until the test resolves it; the index is that of the press.
  const open: ((answer: object) => void)[] = []
  const server = answerByPath({
    ...answers,
    active_trip: {},
    manual_start: () => new Promise<object>(resolve => open.push(resolve)),
  })
  // `setTimeout` is not faked, so delays made with it still pass by themselves, while the test
  // moves the rest of the clock.
  vi.useFakeTimers({ toFake: ['Date', 'performance', 'setInterval', 'clearInterval'] })
  onTestFinished(() => void vi.useRealTimers())
  for (const press of [1, 2]) {
    streetPickupClicked()
    await button('TAP TO START').click()
    await expect.poll(() => server.sent('manual_start')).toHaveLength(press)
    if (press === 2) break
    // After this time the first start counts as failed, though its reply may still come.
    vi.advanceTimersByTime(20_000)
    await expect.element(toast).toHaveTextContent('Something went wrong')
    // Otherwise the check at the end could find this old message.
    Snackbar.hide()
  }
  // The first answer opens the trip and gives up all noted starts. The check is repeated after the
  // second answer, which must change nothing: neither a refusal nor trip 94 may touch the open
  // trip.
  for (const [press, answer] of given) {
    open[press]?.(answer)
    await expectTrip({ trip: { id } })
    await expect.element(page.getByRole('progressbar')).not.toBeInTheDocument()
  }
  // Gives a start that was not given up the time to fail. It would show a message over the running
  // trip.
  vi.advanceTimersByTime(20_000)
  expect(toast.elements()).toEqual([])
  expect(store.getState().trip).toMatchObject({ currentTrip: { id }, nextTrip: {} })
})

// A ride of type 1 makes the driver busy, so a yes leads back to ride 5 and sends nothing. A load
// of type 9 does not, so the start is sent and trip 77 goes before it.
test.each([
  ['a ride', { id: 5, type: 1, status: 5 }, 5],
  ['a load', { id: 5, type: 9, status: 9 }, 77],
])('the question does not change %s in hand, and a yes opens the right trip', async (_, job, tripId) => {
  const server = answerByPath(answers)
  holdJob(job)
  const inHand = () => store.getState().trip.currentTrip
  streetPickupClicked()
  await expect.element(button('TAP TO START')).toBeVisible()
  // The question alone must leave the store as it is; only the yes may change the order of the
  // jobs.
  expect(inHand()).toEqual(job)
  await button('TAP TO START').click()
  await expectTrip({ trip: { id: tripId } })
  expect(server.sent('manual_start')).toHaveLength(job.type === 9 ? 1 : 0)
  expect(inHand()).toEqual(job.type === 9 ? { id: 77, type: 1, status: 3 } : job)
})

test.each([
  ['', 79, { id: 79 }],
  [', also if the reply to the start is lost', 80, lost],
])('a ride that the driver gets while his street trip starts is the next one%s', async (_, id, reply) => {
  const ride = { id: 60, type: 1, status: 3 }
  answerByPath({
    ...answers,
    // The ride comes in when the start is already at the server, after the last check for a busy
    // driver. So both jobs are real, and the phone has to order them.
    manual_start() {
      holdJob(ride)
      // `lost` is itself a function and must be called here. Then the trip is found through
      // `active_trip`.
      return typeof reply === 'function' ? reply() : reply
    },
    active_trip: { id, type: 1 },
  })
  streetPickupClicked()
  await button('TAP TO START').click()
  await expectTrip({ trip: { id } })
  // `openStreetTrip` puts the street trip first, which moves the ride to the next place. Dropping
  // the trip moves the ride up again.
  expect(store.getState().trip).toMatchObject({ currentTrip: { id }, nextTrip: ride })
  dropJob({ id, type: 1 })
  expect(store.getState().trip.currentTrip).toEqual(ride)
})

test.each(['vehicle_types', 'trip/pricing'])(
  'a driver who accepts a request while his start waits for %s does not start a second trip',
  async path => {
    const server = answerByPath({
      ...answers,
      // The ride is taken before the reply goes out. At both paths this is earlier than the check
      // in `sendStreetPickup`, which then only takes the spinner away.
      [path]() {
        holdJob({ id: 5, type: 1, status: 3 })
        return answers[path as keyof typeof answers]
      },
    })
    streetPickupClicked()
    await button('TAP TO START').click()
    // The start goes on as far as the prices. Only when the spinner has gone as well is it certain
    // that no start will follow.
    await expect.poll(() => server.sent('trip/pricing')).toHaveLength(1)
    await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
    expect(server.sent('manual_start')).toEqual([])
  },
)

async function enter(label: string | RegExp, text: string): Promise<void> {
  // An open dialog would cover the field.
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
  await page.getByRole('textbox', { name: label }).fill(text)
  await userEvent.keyboard('{Enter}')
}

test('a blocked rider is refused, and an unknown one is sent with his number and name', async () => {
  // The first number belongs to a blocked rider; the refusal for the second means that nobody has
  // it.
  const owners = [{ id: 9, is_active: '1', is_blocked: '1' }, refused(1001)]
  const server = answerByPath({ ...answers, check_phone: () => owners.shift() })
  store.dispatch(setSessionField('default_country', { code: '+1' } as never))
  // With a single type in the list no sheet asks for one.
  NavigationService.push('StreetPickUpInfo', { location: here, type: 1, vehicleTypeList: [type(4)] })
  await enter('Mobile Number', '2025550100')
  await expect.element(toast).toHaveTextContent('Your account is blocked')
  await expect.element(button('NEXT')).toBeVisible()

  await enter('Mobile Number', '2025550101')
  // A blank name counts as none.
  await enter(/^Name/, ' ')
  await expect.element(page.getByText('Please enter name')).toBeVisible()
  await enter(/^Name/, 'Ines')
  await expectTrip({ trip: { id: 77 } })
  // A rider without a `user_id` is described by dial code, number and name.
  expect(server.sent('manual_start')).toMatchObject([
    { dial_code: '+1', phone_no: '2025550101', name: 'Ines' },
  ])
})

/**
 * Reports the choice through the route's `onSelect`. The params must be read before going back,
 * while the picker is still the current route.
 */
async function chooseDialCode(code: string): Promise<void> {
  await button(/^Select Country/).click()
  const picker = NavigationService.getRoute()?.params as RouteParams['SelectCountry']
  picker?.onSelect?.({ code } as never)
  NavigationService.goBack()
}

test('the number of a known rider is looked up again once the driver has chosen another dial code', async () => {
  const owners = [{ id: 9, first_name: 'Rosa' }, refused(1001)]
  const server = answerByPath({ ...answers, check_phone: () => owners.shift() })
  store.dispatch(setSessionField('default_country', { code: '+1' } as never))
  NavigationService.push('StreetPickUpInfo', { location: here, type: 1, vehicleTypeList: [type(4)] })
  await enter('Mobile Number', '2025550100')
  // For a known rider the form can be submitted at once. The new dial code makes the number a
  // different one, so the button asks for the next step again.
  await expect.element(button('SUBMIT')).toBeVisible()
  await chooseDialCode('+44')

  await button('NEXT').click()
  await page.getByRole('textbox', { name: /^Name/ }).fill('Ines')
  // Nobody has this number, so another dial code makes no difference to what the driver has typed.
  await chooseDialCode('+49')
  await button('SUBMIT').click()
  await expectTrip({ trip: { id: 77 } })
  const [trip] = server.sent('manual_start')
  expect(trip).toMatchObject({ dial_code: '+49', phone_no: '2025550100', name: 'Ines' })
  // The id found for the first dial code must not remain, or the trip would be booked for Rosa.
  expect(trip).not.toHaveProperty('user_id')
})

async function chooseDestination(address: string, latitude: number): Promise<void> {
  await button(/^Select Destination/)
    .first()
    .click()
  const picker = NavigationService.getRoute()?.params as RouteParams['SelectLocation']
  picker?.onSelect?.({ address, region: { latitude, longitude: 2 } })
  NavigationService.goBack()
}

// The three replies belong to Museum, Airport and Abroad, in this order.
test('an estimate adds amounts as numbers, and disappears if the next destination has no price', async () => {
  const replies = [pricing, refused(9, 'No prices there'), pricing]
  const server = answerByPath({ ...answers, 'trip/pricing': () => replies.shift() })
  const userData = { user_id: 9, dial_code: '+1', phone_number: '2025550100', name: 'Rosa' }
  // The pickup that is sent below is at 1 and 2, so it comes from the position read at the start,
  // not from this one.
  NavigationService.push('StreetPickupTrip', { location: { latitude: 8, longitude: 8 }, userData })
  await chooseDestination('Museum', 3)
  // The amounts come as text: 10 and a tax of 2 must make 12, where joining the texts would give
  // 102.
  await button(/^Estimated Amount,\s+12\.0$/).click()
  // The base fare is the zone's. The zone's minimum is "0", which counts as none, so the 5 of the
  // type's own pricing is used.
  expect(NavigationService.getRoute()?.params).toMatchObject({ baseFare: '6', minFare: 5, totalAmount: 12 })
  NavigationService.goBack()

  await chooseDestination('Airport', 4)
  await expect.element(toast).toHaveTextContent('No prices there')
  // If the old estimate stayed, the driver could start towards Airport with the price for Museum.
  await expect.element(button('TAP TO START')).not.toBeInTheDocument()

  await chooseDestination('Abroad', 20)
  await button('TAP TO START').click()
  await expectTrip({ trip: { id: 77 }, destination: { address: 'Abroad' } })
  expect(server.asked('trip/pricing')[0]).not.toHaveProperty('from_zone_id')
  // The multiplier is 0 here, while a direct start gets 1.5 from the same prices: with an estimate
  // the type's own value is sent. The destination is not part of the request; only the trip's
  // screen has it.
  expect(server.sent('manual_start')).toEqual([
    {
      ...always,
      vehicle_type_id: 3,
      price_type: 2,
      surge_multiplier: 0,
      surge_flat: 2,
      pickup_zone_id: '12',
      user_id: 9,
    },
  ])
})

test('the form for an estimate can be retried if the vehicle could not be loaded', async () => {
  // The first load gets no reply, and the list arrives only after the retry.
  const replies = [lost, answers.vehicle_types]
  answerByPath({ ...answers, vehicle_types: () => replies.shift() })
  NavigationService.push('StreetPickupTrip', { location: here })
  await button('RETRY').click()
  await expect.element(button(/^Select Destination/).first()).toBeVisible()
  await expect.element(button('RETRY')).not.toBeInTheDocument()
})

async function submitToken(): Promise<void> {
  await page.getByLabelText('Enter the 4-digit code').fill('4711')
  await button('SUBMIT').click()
}

test('only the first valid QR code is sent, and after its refusal a typed token can still be booked', async () => {
  const replies = [refused(4001), { trip_id: '78' }]
  const server = answerByPath({ token_booking: () => replies.shift() })
  NavigationService.push('ScanQrToken')
  await expect.element(button('SUBMIT')).toBeDisabled()
  // The handler that the screen gave to the scanner last.
  const onCode = vi.mocked(scanQrCodes).mock.lastCall?.[1]
  // Five digits, a small first letter and a letter among the digits are all rejected. The fourth
  // text is valid, and its repetition must not book again while the first is on its way.
  for (const text of ['Taxi:#12345', 'taxi:#1234', 'Taxi:#12a4', 'Taxi:#0123', 'Taxi:#0123']) onCode?.(text)
  await expect.poll(() => server.sent('token_booking')).toHaveLength(1)

  await submitToken()
  await expectTrip({ trip: { id: '78' } })
  // A token stays text, or the leading zero of "0123" would be lost.
  expect(server.sent('token_booking').map(({ token }) => token)).toEqual(['0123', '4711'])
})

// A reply without a trip id is treated like a lost one: the trip may run all the same, so the
// server is asked for it.
test.each([
  ['was lost', 81, lost],
  ['names no trip', 82, {}],
])('if the reply to a token %s, the phone asks for the trip and opens it', async (_, id, token_booking) => {
  answerByPath({ token_booking, active_trip: { id, type: 1 } })
  NavigationService.push('ScanQrToken')
  await submitToken()
  await expectTrip({ trip: { id } })
})

test.each([
  [
    'a street pickup',
    { manual_start: refused(-1, 'You are on a trip already') },
    83,
    async () => {
      streetPickupClicked()
      await button('TAP TO START').click()
    },
  ],
  [
    'a token',
    { token_booking: refused(4001) },
    84,
    async () => {
      NavigationService.push('ScanQrToken')
      await submitToken()
    },
  ],
])(
  'if the server refuses %s, the phone asks once for the trip that runs, and opens it',
  async (_, refusal, id, start) => {
    const server = answerByPath({ ...answers, ...refusal, active_trip: { id, type: 1 } })
    await start()
    await expectTrip({ trip: { id } })
    // After a refusal one question is enough. Only a lost reply makes the phone repeat it.
    expect(server.asked('active_trip')).toHaveLength(1)
  },
)

test('a driver who accepts a ride books no token beside it, and the button leads back to the ride', async () => {
  const company_config = configOf()
  company_config.trip_config.token_booking_enabled = 'Y'
  store.dispatch(setSessionField('company_config', company_config))
  // Without a vehicle in the session the booking must first ask for one. The ride is accepted
  // during that answer, after the token was submitted but before it is sent.
  store.dispatch(setSessionField('vehicle_id', undefined))
  const server = answerByPath({
    'vehicle/assign'() {
      holdJob({ id: 5, type: 1, status: 3 })
      return { vehicle_id: 5 }
    },
    token_booking: { trip_id: 78 },
  })
  await button('Token Booking').click()
  await submitToken()
  await expect.poll(() => store.getState().trip.currentTrip.id).toBe(5)
  // Waits until the booking has ended, so that the check for a sent token is not too early.
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
  expect(server.sent('token_booking')).toEqual([])

  // Ride 5 is still in hand, so the same button now opens its screen instead of the form.
  NavigationService.reset('Home')
  await button('Token Booking').click()
  await expectTrip({ trip: { id: 5 } })
})

test('the camera is off beneath a request', async () => {
  NavigationService.push('ScanQrToken')
  await expect.element(button('SUBMIT')).toBeVisible()
  // Looks up the latest call each time. A signal once aborted stays so; that the last check finds
  // false again means that a new scan has begun.
  const hasEnded = () => vi.mocked(scanQrCodes).mock.lastCall?.[2].aborted
  expect(hasEnded()).toBe(false)
  NavigationService.reset('NewRequestScreen', { body: { trip: { trip_id: 51 } } })
  await expect.poll(hasEnded).toBe(true)
  closeRequest()
  await expect.poll(hasEnded).toBe(false)
})

test('a late reply to the start does not set back a trip that has gone on', async () => {
  const slice = () => store.getState().trip.currentTrip
  const end = { id: 90, type: 1, status: 9 }
  openStreetTrip(90)
  expect(slice()).toEqual({ ...end, status: 3 })
  // The trip goes on from status 3 to 9. The second call finds it in hand and in its turn, so it
  // must not write status 3 again.
  store.dispatch(setTripField('currentTrip', end))
  openStreetTrip(90)
  expect(slice()).toEqual(end)
  dropJob(end)
  // Now the trip is no longer in hand but known to be gone, which must keep the late reply from
  // bringing it back.
  openStreetTrip(90)
  expect(slice()).toEqual({})
})

test('a trip whose passenger is in the car opens, though the phone had put it behind a meal', () => {
  const meal = { id: 5, type: 7, status: 7 }
  const trip = { id: 91, type: 1, status: 3 }
  listJob(meal)
  holdJob(trip)
  // The trip is in hand, but behind the meal. That it waits for its turn is why the call goes on
  // here instead of returning early, and puts it first.
  openStreetTrip(trip.id)
  expect(store.getState().trip).toMatchObject({ currentTrip: trip, nextTrip: {} })
  // The meal was listed by this test, so the test also takes it away.
  for (const job of [trip, meal]) dropJob(job)
})
