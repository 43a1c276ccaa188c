import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { getDefautDriverConfig } from '#/config/company/getDefautDriverConfig'
import { NavigationService } from '#/core/navigation/NavigationService'
import { RESTORE_SLICES } from '#/core/store/actions'
import { clearSession } from '#/core/store/leaving'
import { store } from '#/core/store/store'
import { loadWork } from '#/shell/firstRoute'
import { keepSilent, stubServer } from '#/testing/stubServer'
import { waitFor } from '#/testing/waitFor'
import { Snackbar } from '#/ui/dialogs/Snackbar'
import { isOlder } from './checkForForceUpdate'
import { openFirstScreen } from './openFirstScreen'

const reset = vi.spyOn(NavigationService, 'reset')
const fresh = store.getState()
const driver = { user: { id: 7 }, is_logged_in: true, token: 'Token 1' }
const HomeArray = [{ service_type_id: 1 }]
const onlineHome = ['Home', { screen: 'MainHome', params: { selectedArray: HomeArray } }]
const chooses = getDefautDriverConfig()
chooses.signup_config.multi_language = 'Y'

function restore(session: object, trip: object = {}): void {
  store.dispatch({
    type: RESTORE_SLICES,
    payload: {
      session: { ...fresh.session, isPermissionAsked: true, ...session },
      trip: { ...fresh.trip, ...trip },
    },
  })
}

beforeEach(() => {
  vi.clearAllMocks()
})
afterEach(() => void vi.useRealTimers())

const answer = (data: unknown) => ({ body: { status: 1, data } })
const refusal = { status: 500 }
const running = (type: number, status: number) => ({ currentTrip: { id: 3, type, status } })

test.each([
  ['signed out', {}, {}, answer({}), ['IntroScreen']],
  ['signed out, to choose a language', { company_config: chooses }, {}, answer({}), ['ChangeLanguage']],
  [
    'signed out, a language chosen',
    { company_config: chooses, language_id: '2' },
    {},
    answer({}),
    ['IntroScreen'],
  ],
  ['offline with a kept trip', driver, running(1, 5), answer({}), ['Home']],
  [
    'online in a rental',
    { ...driver, isOnline: true },
    {},
    answer({ id: 5, type: 2 }),
    ['RentalOnTrip', { trip: { id: 5 } }],
  ],
  ['online without a trip', { ...driver, isOnline: true, HomeArray }, running(1, 8), answer({}), onlineHome],
  [
    'online, stopped while he ended a trip',
    { ...driver, isOnline: true },
    { ...running(1, 5), jobNotes: { '1 3': { isEndAskedFor: true } } },
    answer({}),
    ['OnTrip', { trip: { id: 3 } }],
  ],
  [
    'online, stopped while he ended a trip, and given another since',
    { ...driver, isOnline: true },
    { ...running(1, 5), jobNotes: { '1 3': { isEndAskedFor: true } } },
    answer({ id: 4, type: 1 }),
    ['OnTrip', { trip: { id: 3 } }],
  ],
  [
    'online with an unknown answer and cargo aboard',
    { ...driver, isOnline: true },
    running(9, 5),
    refusal,
    ['CargoOnTrip', { trip: { id: 3 } }],
  ],
  [
    'online with an unknown answer and an order',
    { ...driver, isOnline: true, HomeArray },
    running(7, 7),
    refusal,
    ['FoodLiveTask', { trip: { id: 3 } }],
  ],
])('the first screen of a driver %s', async (_who, session, trip, reply, opened) => {
  restore(session, trip)
  stubServer(reply)
  openFirstScreen(step => step())
  await waitFor(() => expect(reset).toHaveBeenCalledExactlyOnceWith(...opened))
})

test.each([
  ['refuses to name his trip', { body: { status: 0, message: 'Try later' } }, ['Try later']],
  ['gives no answer', refusal, []],
])(
  'if the server %s, the start goes on with the trip that the phone has kept',
  async (_what, reply, told) => {
    const toast = vi.spyOn(Snackbar, 'show')
    restore({ ...driver, isOnline: true }, running(1, 5))
    stubServer(reply)
    openFirstScreen(step => step())
    await waitFor(() => expect(reset).toHaveBeenCalledExactlyOnceWith('OnTrip', { trip: { id: 3 } }))
    expect(toast.mock.calls.map(([{ text }]) => text)).toEqual(told)
  },
)

test.each([
  ['does not keep a driver who is online from his trip', () => {}, ['OnTrip', { trip: { id: 3 } }]],
  ['leads a driver whose session ends meanwhile to the sign-in', clearSession, ['IntroScreen']],
])('a server that does not answer %s', async (_what, happensMeanwhile, opened) => {
  restore({ ...driver, isOnline: true }, running(1, 5))
  await loadWork()
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const fetch = keepSilent()
  openFirstScreen(step => step())
  await expect.poll(() => String(fetch.mock.calls)).toContain('active_trip')
  happensMeanwhile()
  await vi.advanceTimersByTimeAsync(5000)
  expect(reset).toHaveBeenCalledExactlyOnceWith(...opened)
})

const taxi = { id: 3, type: 1, status: 5 }
const cargo = { id: 3, type: 9, status: 5 }
const next = { id: 4, type: 1, status: 3 }
const tripPath = [{ trip_id: 3, path: [] }]
const cargoScreen = ['CargoOnTrip', { trip: { id: 3 } }]

test.each([
  // The trip's own screen finds out whether it is over.
  ['a trip goes on', 'no job', {}, taxi, next, ['OnTrip', { trip: { id: 3 } }], taxi, tripPath],
  ['cargo goes on', 'it', { id: 3, type: 9 }, cargo, {}, cargoScreen, cargo, tripPath],
  ['cargo goes on', 'another load of his', { id: 2, type: 9 }, cargo, {}, cargoScreen, cargo, tripPath],
  ['cargo goes on', 'no job', {}, cargo, {}, cargoScreen, cargo, tripPath],
  ['cargo that is new to the phone opens', 'it', { id: 3, type: 9 }, {}, {}, cargoScreen, {}, tripPath],
  [
    'cargo makes no trip wait',
    'it',
    { id: 3, type: 9 },
    cargo,
    next,
    ['OnTrip', { trip: { id: 4 } }],
    next,
    tripPath,
  ],
  [
    'a trip goes on',
    'an order',
    { id: 8, type: 7 },
    taxi,
    {},
    ['OnTrip', { trip: { id: 3 } }],
    taxi,
    tripPath,
  ],
])(
  'after a restart %s if the server names %s',
  async (_what, _named, ride, currentTrip, nextTrip, opened, left, roads) => {
    restore({ ...driver, isOnline: true, HomeArray }, { trip: { id: 3 }, currentTrip, nextTrip, tripPath })
    stubServer(answer(ride))
    openFirstScreen(step => step())
    await waitFor(() => expect(reset).toHaveBeenCalledExactlyOnceWith(...opened))
    expect(store.getState().trip).toMatchObject({ currentTrip: left, tripPath: roads })
  },
)

test.each([
  ['1.10.0', '2.0', true],
  ['1.9', '1.10', true],
  ['1.10', '1.9.9', false],
  ['2', '2.0', false],
  ['2.0.1', '2.0', false],
])('version %s is older than %s: %s', (ours, required, expected) => {
  expect(isOlder(ours, required)).toBe(expected)
})
