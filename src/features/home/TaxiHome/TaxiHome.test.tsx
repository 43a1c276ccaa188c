/*
 * Mounts the taxi home in a browser page with prepared server answers, and checks what is shown,
 * what is requested and what ends up in the store. `signInForTaxi` sets the starting state before
 * each test, and a test that needs another one calls it again before `mount`. `answerByPath`
 * supplies the replies and reports the requests through `asked` and `sent`. The map is replaced by
 * a plain list, from which `areas` reads the drawn polygons as text.
 */
import { type ReactNode, useEffect } from 'react'
import { View } from 'react-native'
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { registerBusinessNumberToEngage } from '#/actions/callMasking'
import type { Coordinates } from '#/base/geo'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { SessionRecord } from '#/core/store/SessionRecord'
import { setSessionField, setTripField, store } from '#/core/store/store'
import * as reachability from '#/platform/reachability'
import { answerByPath, refused } from '#/testing/answerByPath'
import { mountScreen } from '#/testing/mount'
import { closeRequest } from '#/testing/openRoutes'
import { configOf, signIn } from '#/testing/session'
import { setOnline } from '#/testing/setOnline'
import { Snackbar } from '#/ui/dialogs/Snackbar'
import { TaxiHome } from './TaxiHome'

// With `spy: true` the real functions stay in place and are only watched, so a single test can
// replace a result.
vi.mock('#/actions/callMasking', { spy: true })
vi.mock('#/platform/reachability', { spy: true })

/**
 * `vi.mock` is moved above the ordinary constants of the file. `vi.hoisted` moves the spy along,
 * so that the factory below can use it.
 */
const animateCamera = vi.hoisted(() => vi.fn())

// Areas on the map cannot be read from the page, so a list replaces the map.
vi.mock('#/ui/MyMap/MyMap', () => ({
  MyMap({ children, zoom, onRef }: { children: ReactNode; zoom?: number; onRef: (map: object) => void }) {
    // Without a dependency list the effect runs after each render, and hands over a new object
    // around the same spy. The zoom is put into the name of the list, where a test can read it.
    useEffect(() => onRef({ animateCamera }))
    return (
      <View role="list" aria-label={`Zoom ${zoom}`}>
        {children}
      </View>
    )
  },
}))
vi.mock('#/ui/MyMap/MapPolygon', () => ({
  // The two values of a corner are joined by a comma and the corners by a space: 1,2 and 5,6.5
  // become '1,2 5,6.5'.
  MapPolygon: ({ coordinates }: { coordinates: Coordinates[] }) => (
    <View role="listitem" aria-label={coordinates.map(place => Object.values(place).join()).join(' ')} />
  ),
}))

const session = () => store.getState().session
const here = { region: { latitude: 30, longitude: -40 } }

/**
 * Corners are separated by `|` and their numbers by a comma. `3` and `,4` each lack a number and
 * the last bar is followed by nothing, so three corners are left: '1,2 5,6.5 7,8'.
 */
const station = { queue_id: 4, title: 'Station', vehicle_type_id: -1, geofence: '1,2|3|,4|5,6.5|7,8|' }
/**
 * 'Nowhere' has no geofence, which is why the tests expect a queue list of length 1. The empty
 * longitude of the zone is expected as 0, so its area reads '11,0'.
 */
const answers = {
  'driver/dashboard': {
    today_section: { total_trip: 3, total_revenue: 41 },
    profile_section: { acceptance_ratio: 96, average_rating: 4.8, cancellation_ratio: 2 },
  },
  'queue/list': { queue_list: [station, { queue_id: 5, title: 'Nowhere' }] },
  'queue/leave': {},
  location_surge: { SurgeLocation: [{ geofence: [{ latitude: '9', longitude: '10' }] }] },
  'zone/list': {
    last_updated_at: 8,
    zone: [{ zone_id: 1, geofence_area: [{ latitude: '11', longitude: '' }] }],
  },
}

/**
 * Matches `station` by its id, so with the usual answers the driver's queue still exists.
 */
const inQueue = { is_in_queue: true, queue_id: 4, queue_no: 2, queue_vehicle_type: -1 }

/**
 * `fields` replaces whole entries and merges nothing: a test that passes its own `company_config`
 * loses the two settings given here and must name them again.
 */
function signInForTaxi(fields: Partial<SessionRecord> = {}): void {
  signIn({
    isOnline: true,
    HomeArray: [{ service_type_id: 1 }],
    activeServices: [{ service_type_id: 1, primary_vehicle_type_id: 3 }],
    company: { company_id: 900, company_currency: 'usd' },
    company_config: configOf('queue_servivce_enabled', 'zone_pricing_enabled'),
    current_location: here,
    ...fields,
  })
}

/**
 * `push` is stubbed, so a press is recorded while the home stays on the screen.
 */
async function mount() {
  const push = vi.spyOn(NavigationService, 'push').mockReturnValue()
  await mountScreen('TaxiHome', TaxiHome)
  return { push }
}

const button = (name: string) => page.getByRole('button', { name, exact: true })
const layer = (name: string) => page.getByRole('checkbox', { name })
/**
 * Reads the page at once and does not wait. Where areas may still change, it belongs inside
 * `expect.poll`.
 */
const areas = () =>
  page
    .getByRole('listitem')
    .elements()
    .map(area => area.getAttribute('aria-label'))

beforeEach(() => signInForTaxi())
// The camera spy is shared by all tests, so its calls are cleared for the tests that count them.
afterEach(() => {
  vi.restoreAllMocks()
  animateCamera.mockClear()
})

test('the figures of the day show once the phone knows its position', async () => {
  signInForTaxi({ current_location: undefined })
  answerByPath(answers)
  await mount()
  await expect.element(page.getByText('Getting your location....')).toBeVisible()
  // Stands for the first position of the phone. The figures must follow without any press.
  store.dispatch(setSessionField('current_location', here))
  for (const figure of ['USD 41.0', '3', '96%', '4.8', '2%'])
    await expect.element(page.getByText(figure, { exact: true })).toBeVisible()
})

test('after a refused request the figures and the areas with higher fares are loaded again', async () => {
  const profile_section = { acceptance_ratio: 96, average_rating: 4.8, cancellation_ratio: 2 }
  // A copy, like `profile_section` above, because the test changes both later and the shared
  // `answers` must stay as they are.
  const SurgeLocation = [...answers.location_surge.SurgeLocation]
  answerByPath({
    ...answers,
    'driver/dashboard': { ...answers['driver/dashboard'], profile_section },
    location_surge: { SurgeLocation },
  })
  await mount()
  await button('Layers').click()
  await layer('Show Surge').click()
  await expect.poll(areas).toEqual(['9,10'])
  await expect.element(page.getByText('96%')).toBeVisible()
  NavigationService.reset('NewRequestScreen', { body: { trip: { trip_id: 5 } } })
  await expect.element(page.getByText('The screen NewRequestScreen')).toBeVisible()
  // The prepared answers hold these same objects, so the next reply differs from the first. 93%
  // and the empty map can only show if the home asks again after the request is closed.
  profile_section.acceptance_ratio = 93
  SurgeLocation.pop()
  closeRequest()
  await expect.element(page.getByText('93%')).toBeVisible()
  await expect.poll(areas).toEqual([])
})

test('for a new driver without any figures the home shows zeros', async () => {
  // The defaults in `FiguresPanel` replace undefined but not null, so these values have to become
  // 0 before they reach it.
  const profile_section = { acceptance_ratio: null, average_rating: null, cancellation_ratio: null }
  answerByPath({ ...answers, 'driver/dashboard': { ...answers['driver/dashboard'], profile_section } })
  await mount()
  await expect.element(page.getByText('USD 41.0')).toBeVisible()
  // Acceptance and cancellation are the two figures with a percent sign; the rating has none.
  expect(page.getByText('0%').elements()).toHaveLength(2)
})

test('each layer draws its areas, and leaves out incomplete corners', async () => {
  const { asked } = answerByPath(answers)
  await mount()
  // Once the queues are loaded, an empty map shows that the layers start switched off, and not
  // that data is still missing.
  await expect.poll(() => session().queueList).toHaveLength(1)
  // `asked` reports values as text, where `sent` keeps numbers. The vehicle type 3 is the primary
  // one of the active service.
  expect(asked('queue/list')).toEqual([{ driver_id: '7', vehicle_type_id: '3', company_id: '900' }])
  expect(areas()).toEqual([])

  await button('Layers').click()
  await layer('Show Queue').click()
  await expect.poll(areas).toEqual(['1,2 5,6.5 7,8'])
  expect(animateCamera).toHaveBeenCalledExactlyOnceWith({ zoom: 11 })
  // Otherwise the map would zoom in again with the next position.
  await expect.element(page.getByRole('list', { name: 'Zoom 11' })).toBeInTheDocument()
  await layer('Show Zones').click()
  await layer('Show Surge').click()
  await expect.poll(areas).toEqual(['1,2 5,6.5 7,8', '11,0', '9,10'])
  await layer('Show Queue').click()
  await expect.poll(areas).toEqual(['11,0', '9,10'])
  // Three layers were switched on and one off, so three calls mean that switching off leaves the
  // camera alone.
  expect(animateCamera).toHaveBeenCalledTimes(3)
})

test('what a home without a network could not load comes by itself when the network is back', async () => {
  setOnline(false)
  answerByPath(answers)
  await mount()
  await expect.element(page.getByRole('alert')).toHaveTextContent('check your internet')
  // Nothing is pressed from here until the figures show, so the home must notice the network by
  // itself.
  setOnline(true)
  await expect.element(page.getByText('USD 41.0', { exact: true })).toBeVisible()
  await expect.poll(() => session().queueList).toHaveLength(1)
  await button('Layers').click()
  for (const name of ['Show Queue', 'Show Zones', 'Show Surge']) await layer(name).click()
  await expect.poll(areas).toEqual(['1,2 5,6.5 7,8', '11,0', '9,10'])
})

test('company settings that arrive after the home has opened load queues, zones and destination', async () => {
  signInForTaxi({ company_config: undefined, ...inQueue })
  const { asked } = answerByPath({ ...answers, 'driver/destination/7': { destination: { id: 2 } } })
  await mount()
  // The figures mark the point up to which the home has loaded; only then do zero calls say
  // anything.
  await expect.element(page.getByText('96%')).toBeVisible()
  const paths = ['queue/list', 'zone/list', 'driver/destination']
  const calls = () => paths.map(path => asked(path).length)
  expect(calls()).toEqual([0, 0, 0])

  const company_config = configOf('queue_servivce_enabled', 'zone_pricing_enabled', 'set_destination_enabled')
  store.dispatch(setSessionField('company_config', company_config))
  // One call each: the late settings must start every load, and none of them twice.
  await expect.poll(calls).toEqual([1, 1, 1])
  await expect.poll(() => session().queueList).toHaveLength(1)
  // Settings that are not there yet must not be taken for a company without queues, which would
  // remove the driver from his.
  expect(session().is_in_queue).toBe(true)
})

test('an edition offers layers of its own', async () => {
  const options = [{ type: 3, title: 'Busy', active: true }] as const
  vi.spyOn(EditionConfig, 'mapLayerOptions', 'get').mockReturnValue(options)
  answerByPath(answers)
  await mount()
  await button('Layers').click()
  // The option says `active: true`, yet the box starts unchecked: the home opens with its layers
  // off whatever the edition says.
  await expect.element(layer('Busy')).not.toBeChecked()
  expect(page.getByRole('checkbox').elements()).toHaveLength(1)
})

test('without figures no queues are asked for', async () => {
  const { asked } = answerByPath({ ...answers, 'driver/dashboard': refused(1, 'No figures') })
  await mount()
  // The alert shows that the refusal has been handled, so the check after it does not merely come
  // too early.
  await expect.element(page.getByRole('alert')).toHaveTextContent('No figures')
  expect(asked('queue/list')).toEqual([])
})

// In each case the answer holds no usable queue with id 4, the one in which the driver is.
test.each([
  ['has gone', [{ ...station, queue_id: 6 }]],
  ['was the last', []],
  ['has no area', [{ ...station, geofence: '' }]],
])('the driver leaves a queue that %s', async (_name, queue_list) => {
  signInForTaxi(inQueue)
  const { sent } = answerByPath({ ...answers, 'queue/list': { queue_list } })
  await mount()
  await expect.poll(() => session().is_in_queue).toBe(false)
  // The vehicle type sent is the -1 stored with the queue, and not the driver's own type 3.
  expect(sent('queue/leave')).toEqual([{ queue_id: 4, driver_id: 7, company_id: 900, vehicle_type_id: -1 }])
  expect(session()).toMatchObject({ queue_id: 0, queue_no: 0, queue_title: '', queue_vehicle_type: -1 })
})

test('if the company has no queues, the driver is taken out of his', async () => {
  // A stored queue is given on purpose, so that the test can see the list being emptied without a
  // request.
  signInForTaxi({ ...inQueue, company_config: configOf(), queueList: [{ ...station, geofence: [] }] })
  const { asked } = answerByPath(answers)
  await mount()
  await expect.poll(() => session().is_in_queue).toBe(false)
  expect(session().queueList).toEqual([])
  expect(asked('queue/list')).toEqual([])
})

test('the driver stays in a queue that the server still lists, and the home names it', async () => {
  signInForTaxi(inQueue)
  // The id comes as '4' while the session holds 4. A strict comparison would take the driver out
  // of a queue that still exists.
  const { sent } = answerByPath({ ...answers, 'queue/list': { queue_list: [{ ...station, queue_id: '4' }] } })
  const { push } = await mount()
  await expect.poll(() => session().queueList).toHaveLength(1)
  expect(sent('queue/leave')).toEqual([])
  // The bar has a single action here, so `HomeBar` puts both texts into one button and its name
  // joins them.
  await button('You are in Queue View More').click()
  await expect.poll(() => push.mock.calls).toEqual([['Queue']])
})

test('a late answer about leaving one queue does not take the driver out of the next', async () => {
  signInForTaxi(inQueue)
  answerByPath({
    ...answers,
    'queue/list': { queue_list: [] },
    'queue/leave'() {
      // The driver gets into queue 6 while the request to leave queue 4 is still open.
      store.dispatch(setSessionField('queue_id', 6))
      return {}
    },
  })
  await mount()
  await expect.poll(() => session().queue_id).toBe(6)
  // Gives the answer a frame to take effect. Without the wait the check could pass before anything
  // had a chance to go wrong.
  await new Promise(requestAnimationFrame)
  expect(session()).toMatchObject({ is_in_queue: true, queue_id: 6 })
})

test('zones are kept until the server has newer ones', async () => {
  // '8' equals the 8 in the server's answer, so nothing is newer. `toBe` then demands the very
  // same object, and not a copy with the server's zone.
  const known = { last_updated_at: '8', zone: [] }
  signInForTaxi({ zone_models: known })
  const { asked } = answerByPath(answers)
  await mount()
  await expect.element(page.getByText('96%')).toBeVisible()
  expect(asked('zone/list')).toEqual([{ last_updated_at: '8' }])
  expect(session().zone_models).toBe(known)
})

const minutesAgo = (minutes: number) => new Date(Date.now() - minutes * 60_000).toISOString()
const old = { id: 1, latitude: 1, longitude: 2 }

// The last column is the id that should be left: 2 for the server's destination, 1 for the stored
// one, undefined for none. The destinations are functions, so their dates are made when the
// request is answered and do not age while other tests run. A day has 1440 minutes, so 1441 is
// just past the limit.
test.each([
  ['a day old', () => ({ id: 2, created_date: minutesAgo(1440) }), 2],
  ['older than a day', () => ({ id: 2, created_date: minutesAgo(1441) }), undefined],
  ['unknown to the server', () => null, undefined],
  ['of an unknown age', () => ({ id: 2 }), 1],
])('a destination that is %s', async (_name, destination, left) => {
  signInForTaxi({ set_destination: old, company_config: configOf('set_destination_enabled') })
  const { asked } = answerByPath({
    ...answers,
    'driver/destination/7': () => ({ destination: destination() }),
  })
  await mount()
  await expect.poll(() => asked('driver/destination')).toHaveLength(1)
  await new Promise(requestAnimationFrame)
  await expect.poll(() => session().set_destination?.id).toBe(left)
})

// The refusal 'Not Found' counts as success, because the destination is gone either way. Any other
// refusal must leave the stored one in place.
test.each([
  ['the server agrees', {}, true],
  ['the server has forgotten it', refused(1, 'Not Found'), true],
  ['the server refuses', refused(1, 'Not now'), false],
])('"Remove" takes the destination away if %s', async (_name, answer, isGone) => {
  signInForTaxi({ set_destination: old, company_config: configOf('set_destination_enabled') })
  // The request at the start is refused, so the stored destination survives until the test presses
  // 'Remove'. An answer of null would have taken it away already.
  const { asked } = answerByPath({
    ...answers,
    'driver/destination/7': refused(1),
    'driver/destination': answer,
  })
  const { push } = await mount()
  // The text and 'Remove' are separate buttons here: the first opens the destination screen, the
  // second deletes.
  await button('You have set destination.').click()
  await expect.poll(() => push.mock.calls).toEqual([['SetDestination']])
  await button('Remove').click()
  await expect.poll(() => asked('driver/destination').at(-1)).toEqual({ destination_id: '1' })
  await new Promise(requestAnimationFrame)
  expect(session().set_destination).toEqual(isGone ? undefined : old)
})

test.each([
  ['his own bookings, if he has any', [{ id: 5, type: 1, status: 3 }], { page: 1 }],
  ['the ones that he could take', [{ id: 5, type: 7, status: 1 }], undefined],
])('"Upcoming Trips" opens %s', async (_, listed, params) => {
  answerByPath(answers)
  const navigate = vi.spyOn(NavigationService, 'navigate').mockReturnValue()
  store.dispatch(setTripField('listedJobs', listed))
  // `listedJobs` belongs to the trip state and not to the session fields set before each test, so
  // it is cleared when this test ends, even if it fails.
  onTestFinished(() => void store.dispatch(setTripField('listedJobs', undefined)))
  const { push } = await mount()
  await button('Upcoming Trips').click()
  // The calls of both spies are joined, so the screen may be opened either way, but only once.
  // Without `params` the call must have no second argument at all.
  expect([...push.mock.calls, ...navigate.mock.calls]).toEqual([
    ['ScheduleMain', ...(params ? [params] : [])],
  ])
})

test('incentives show if the company has any', async () => {
  const program = { incentive_program: { _id: 'a', incentive_title: 'Evenings' } }
  signInForTaxi({ company_config: configOf('incentive_enabled') })
  const { asked } = answerByPath({ ...answers, 'incentive/ongoing': [program] })
  const { push } = await mount()
  await button('Incentives').click()
  // The list goes to the next screen as it was loaded, together with the service type.
  await expect
    .poll(() => push.mock.calls)
    .toEqual([['IncentiveList', { incentives: [program], service_type: 1 }]])
  expect(asked('incentive/ongoing')).toEqual([{ driver_id: '7', service_type: '1' }])
})

// The second column lists the expected registrations: dial code and phone number joined, then the
// full name. A driver who is already registered causes none.
test.each([
  [false, [['+15550100', 'Ada Marsh']]],
  [true, []],
])(
  'if calls are masked, the number is registered once, registered before: %s',
  async (is_engage_registered, calls) => {
    vi.spyOn(EditionConfig, 'engageServiceEnable', 'get').mockReturnValue(true)
    // The real function is replaced, so that the test registers nothing and only counts the calls.
    const register = vi.mocked(registerBusinessNumberToEngage).mockReset().mockResolvedValue()
    const user = { id: 7, first_name: 'Ada', last_name: 'Marsh', dial_code: '+1', phone_number: '5550100' }
    signInForTaxi({ user, is_engage_registered })
    answerByPath(answers)
    await mount()
    expect(register.mock.calls).toEqual(calls)
  },
)

test('without a connection the buttons say so', async () => {
  answerByPath(answers)
  await mount()
  // The real state is taken and only `isConnected` changed, so its other fields keep plausible
  // values. This happens after `mount`, and the home has opened as usual.
  const state = await reachability.fetchReachability()
  vi.mocked(reachability.fetchReachability).mockResolvedValue({ ...state, isConnected: false })
  // The call is watched, because on a busy machine the toast may be gone before the test looks for it.
  const show = vi.spyOn(Snackbar, 'show')
  await button('Layers').click()
  await expect.poll(() => show.mock.lastCall?.[0].text).toBe('Please check your internet connection.')
  // The press must end with the message; the card with the layers may not open.
  await expect.element(layer('Show Queue')).not.toBeInTheDocument()
})
