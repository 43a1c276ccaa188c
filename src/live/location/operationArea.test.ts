/*
 * Feeds positions one at a time to watchOperationArea and checks when the driver counts as outside
 * and when he is taken offline. setUp fills the store with an online driver and one square region,
 * while liveState.OperationAreaTimer carries the count from one call to the next, so beforeEach
 * has to set it back to 0. Time passes only as the tests advance the faked clock.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { NavigationService } from '#/core/navigation/NavigationService'
import { RESTORE_SLICES } from '#/core/store/actions'
import type { OperationRegions } from '#/core/store/SessionRecord'
import { type SessionRecord, setTripField, store } from '#/core/store/store'
import { liveState } from '#/live/channel/liveState'
import type { MqttBridge } from '#/live/channel/MqttBridge'
import { DriverHomeApi } from '#/net/clients/DriverHomeApi'
import { steadyTime } from '#/platform/phoneClock'
import { Snackbar } from '#/ui/dialogs/Snackbar'
import { watchOperationArea } from './operationArea'

const first = store.getState()
const inside = { latitude: 5, longitude: 5 }
const outside = { latitude: 5, longitude: 50 }

/**
 * The square runs from 0 to 10 in both directions, so longitude 5 lies inside it and 50 outside.
 * An empty service_type_ids makes the region valid for every service.
 */
const region = (service_type_ids: string, company_uuid = 'own'): OperationRegions => ({
  geofences: [
    {
      company: { company_uuid, id: 900, currency: 'USD', type: 1 },
      service_type_ids,
      geoData: [
        { latitude: 0, longitude: 0 },
        { latitude: 0, longitude: 10 },
        { latitude: 10, longitude: 10 },
        { latitude: 10, longitude: 0 },
      ],
    },
  ],
})

const disconnect = vi.fn()
const change = vi.spyOn(DriverHomeApi, 'makeDriverOnlineOffline')
const reset = vi.spyOn(NavigationService, 'reset')

function setUp(session: Partial<SessionRecord> = {}): void {
  const driver = { isOnline: true, user: { id: 9 }, company: { company_uuid: 'own' } }
  const HomeArray = [{ service_type_id: 1 }]
  const payload = {
    session: { ...first.session, ...driver, HomeArray, opearation_region: region('1,8'), ...session },
    trip: first.trip,
  }
  store.dispatch({ type: RESTORE_SLICES, payload })
}

beforeEach(() => {
  vi.useFakeTimers()
  vi.clearAllMocks()
  vi.spyOn(Snackbar, 'show').mockImplementation(() => {})
  change.mockImplementation((_change, onSuccess) => {
    onSuccess?.()
    return undefined
  })
  reset.mockImplementation(() => {})
  liveState.bridge = { disconnect } as Partial<MqttBridge> as MqttBridge
  liveState.OperationAreaTimer = 0
  setUp()
})
afterEach(() => {
  vi.useRealTimers()
})

// A running timer is the sign for outside. Service 18 matches neither 1 nor 8 from the list '1,8'.
// In the last row the count can only begin if the question for the regions counts as answered,
// because watchOperationArea otherwise returns before it looks at the places.
test.each<[name: string, session: Partial<SessionRecord>, isInside: boolean]>([
  ['for his service', {}, true],
  ['for another service', { HomeArray: [{ service_type_id: 18 }] }, false],
  ['for all services', { opearation_region: region('') }, true],
  ['of another company', { opearation_region: region('', 'other') }, false],
  ['that does not exist', { opearation_region: { geofences: [] } }, false],
  ['that the phone does not know', { opearation_region: undefined }, false],
])('whether a driver counts as outside, in an area %s', (_name, session, isInside) => {
  setUp(session)
  watchOperationArea([inside])
  expect(liveState.OperationAreaTimer === 0).toBe(isInside)
})

test('a driver who is outside for two minutes is taken offline and out of his queue', () => {
  setUp({ is_in_queue: true, queue_id: 3, queue_no: 4, queue_title: 'Station' })
  watchOperationArea([outside])
  // The first call only starts the timer. At 119,999 ms the limit of 120,000 is not yet reached,
  // and one more millisecond is enough because the comparison is >=.
  vi.advanceTimersByTime(119_999)
  watchOperationArea([outside])
  expect(change).not.toHaveBeenCalled()
  vi.advanceTimersByTime(1)
  watchOperationArea([outside])
  // The queue is still 3 here because forceOffline reads the place in the queue before showOffline
  // clears it.
  expect(change).toHaveBeenCalledExactlyOnceWith(
    { status: 0, driver_id: 9 },
    expect.any(Function),
    expect.any(Function),
    expect.objectContaining({ queue_id: 3, driver_id: 9 }),
  )
  expect(disconnect).toHaveBeenCalledOnce()
  expect(reset).toHaveBeenCalledExactlyOnceWith('Home')
  expect(store.getState().session).toMatchObject({
    isOnline: false,
    HomeArray: [],
    is_in_queue: false,
    queue_id: 0,
  })
  watchOperationArea([outside])
  expect(change).toHaveBeenCalledOnce()
})

test('the two minutes are counted anew after a moment inside, and after a job', () => {
  watchOperationArea([outside])
  vi.advanceTimersByTime(100_000)
  watchOperationArea([inside])
  // Now 130 seconds have passed since the first position outside, which is over the limit, so only
  // the reset by the position inside keeps the driver online.
  vi.advanceTimersByTime(30_000)
  watchOperationArea([outside])
  expect(liveState.OperationAreaTimer).toBe(steadyTime())

  store.dispatch(setTripField('currentTrip', { id: 7, type: 1, status: 5 }))
  vi.advanceTimersByTime(600_000)
  // The work in hand sets the timer to 0, so none of these 600 seconds count against the driver.
  watchOperationArea([outside])
  store.dispatch(setTripField('trip', {}))
  watchOperationArea([outside])
  expect(liveState.OperationAreaTimer).toBe(steadyTime())
  expect(change).not.toHaveBeenCalled()
})
