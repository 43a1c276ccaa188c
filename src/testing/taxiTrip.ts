import { vi } from 'vitest'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { RouteParams } from '#/core/navigation/RouteParams'
import type { TripRecord } from '#/core/records/taxi'
import { RESTORE_SLICES } from '#/core/store/actions'
import { notesOf } from '#/core/store/jobNotes'
import { setSessionField, store, type TripSlice } from '#/core/store/store'
import { OnTrip } from '#/features/taxi/OnTrip/OnTrip'
import { phoneTime } from '#/platform/phoneClock'
import { answerByPath } from './answerByPath'
import { mountScreen } from './mount'
import { configOf, signIn } from './session'

// For tests: a driver on a taxi trip, and a server that knows this trip.

const { trip: freshTrip } = store.getState()

export const trip = () => store.getState().trip
export const session = () => store.getState().session
/** The phone's notes on this trip. */
export const notes = () => notesOf({ type: 1, id: 51 })
export const routeName = () => NavigationService.getRoute()?.name

/** The server's record of the trip. Tests change it. */
export const serverTrip: TripRecord = {}

const unmoved: TripRecord = {
  id: 51,
  trip_number: 2051,
  trip_status: 3,
  trip_type: 1,
  driver_id: 7,
  user_id: 9,
  is_schedule: 0,
  pickup_location: '12 Harbour Street',
  pickup_latitude: '30.1',
  pickup_longitude: '-40.1',
  dropoff_location: 'Central Station',
  dropoff_latitude: '30.2',
  dropoff_longitude: '-40.2',
  vehicle_type: 'Sedan',
  price_type: 1,
  payment_mode: 1,
  est_trip_amount: '12.5',
}

export const rider = { id: 9, first_name: 'Mia', last_name: 'Okafor', dial_code: '+1', phone_number: '555' }

/** The server's answer to the driver's steps. Without it they succeed. */
export const refusal: { step?: object | (() => Promise<object | undefined>) } = {}

const isStep = () => vi.mocked(window.fetch).mock.lastCall?.[1]?.method?.toUpperCase() === 'PUT'

/** Signs in a driver who is online, with a trip that he has accepted and that the server knows. */
export function setUp(change: TripRecord = {}, slice: Partial<TripSlice> = {}, answers = {}) {
  for (const key of Object.keys(serverTrip)) delete serverTrip[key as keyof TripRecord]
  Object.assign(serverTrip, unmoved, change)
  refusal.step = undefined
  // With a test's fake clock the phone's time has jumped. This makes the application notice it now.
  phoneTime()
  signIn({
    isOnline: true,
    company: { company_id: 900, company_currency: 'usd' },
    company_config: configOf(),
    // The position is known, but no map is drawn for it.
    current_location: { region: { latitude: 0, longitude: 0 } },
  })
  store.dispatch({ type: RESTORE_SLICES, payload: { trip: { ...freshTrip, ...slice } } })
  return answerByPath({
    'trip/end': {},
    ...answers,
    'trip/trip_image': {},
    'trip/user_rating': { rating: { total_rating: 47, no_of_rating: 10 } },
    'trip/count': { count: 14 },
    'trip/tolls': {},
    'auth/user/9': { user: rider },
    'queue/leave': { left: 1 },
    'trip/': () => {
      if (!isStep()) return { trip: { ...serverTrip } }
      const { step } = refusal
      if (step) return typeof step === 'function' ? step() : step
      const { body } = vi.mocked(window.fetch).mock.lastCall?.[1] ?? {}
      serverTrip.trip_status = JSON.parse(String(body)).trip_status
      return {}
    },
  })
}

/** Lets the company show its amounts with cents, and have these modules. */
export function showCents(...modules: Parameters<typeof configOf>): void {
  const config = configOf(...modules)
  config.trip_config.decimal = 2
  store.dispatch(setSessionField('company_config', config))
}

/** Opens the screen of this trip. */
export const mountTrip = (params?: RouteParams['OnTrip']) =>
  mountScreen('OnTrip', OnTrip, params ?? { trip: { id: 51 } })
