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

// For tests: a driver on a taxi trip, and the server that knows it.

const { trip: freshTrip } = store.getState()

export const trip = () => store.getState().trip
export const session = () => store.getState().session
/** What the phone has noted of the trip below. */
export const notes = () => notesOf({ type: 1, id: 51 })
export const routeName = () => NavigationService.getRoute()?.name

/** As the server knows the trip; tests move it on. */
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

/** What the server answers to steps of the trip; nothing for a success. */
export const refusal: { step?: object | (() => Promise<object | undefined>) } = {}

const isStep = () => vi.mocked(window.fetch).mock.lastCall?.[1]?.method?.toUpperCase() === 'PUT'

/** A driver who is online, a trip that he has accepted, and a server that knows it. */
export function setUp(change: TripRecord = {}, slice: Partial<TripSlice> = {}, answers = {}) {
  for (const key of Object.keys(serverTrip)) delete serverTrip[key as keyof TripRecord]
  Object.assign(serverTrip, unmoved, change)
  refusal.step = undefined
  // A test's fake clock is one that was set.
  phoneTime()
  signIn({
    isOnline: true,
    company: { company_id: 900, company_currency: 'usd' },
    company_config: configOf(),
    // Known, yet a place without a map.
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

/** Makes the company one that writes its amounts with cents, and has these modules. */
export function showCents(...modules: Parameters<typeof configOf>): void {
  const config = configOf(...modules)
  config.trip_config.decimal = 2
  store.dispatch(setSessionField('company_config', config))
}

/** The screen of that trip. */
export const mountTrip = (params?: RouteParams['OnTrip']) =>
  mountScreen('OnTrip', OnTrip, params ?? { trip: { id: 51 } })
