/*
 * Checks what reaches a customer's inbox and which fare the driver's own application is given. The
 * store is real, while the bridge has only a mocked `publish`, from whose last call topic and
 * payload are read back. `sendLocation` is observed in two places: in that call and in the
 * `onPricingChange` events on the bus. Bridge, trip and travelled path are shared state, so they
 * are set anew before each test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { getDefautDriverConfig } from '#/config/company/getDefautDriverConfig'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { EventBus } from '#/core/EventBus'
import type { JobRecord } from '#/core/records/job'
import { setSessionField, setTripField, store } from '#/core/store/store'
import { recordTripPath } from '#/live/location/recordTripPath'
import { sendLocation, sendMessage, sendMessageOverMqtt } from './LiveChannelService'
import { liveState } from './liveState'
import type { MqttBridge } from './MqttBridge'

const publish = vi.fn(async (_topic: string, _payload: string) => {})
const fix = { latitude: 30, longitude: -40, speed: 9, accuracy: 5 }
/**
 * One charge is a text on purpose: '2' has to count as a number in the sums below.
 */
const prices = { pricing: { base_fare: 3, charge_per_kilometer: '2', ride_time_charge: 0.5 } }

const setJob = (job: JobRecord) => {
  store.dispatch(setTripField('trip', job))
  store.dispatch(setTripField('currentTrip', { id: job.id, type: 1, status: 5 }))
}

/** The last message and its topic. */
function sent() {
  const [topic = '', payload = '{}'] = publish.mock.lastCall ?? []
  // The payload is JSON within JSON. `publishToPeer` writes the body as a text of its own, so it
  // has to be parsed a second time.
  const { body, ...envelope } = JSON.parse(payload)
  return { topic, ...envelope, body: JSON.parse(body) }
}

const faresPosted = () =>
  vi.mocked(EventBus.post).mock.calls.flatMap(([key, data]) => (key === 'onPricingChange' ? [data] : []))

beforeEach(() => {
  // The mock is made once for the whole module. Without this, `lastCall` could still show a
  // message of the test before.
  publish.mockClear()
  vi.spyOn(EventBus, 'post')
  // `publish` is enough here, because `publishToPeer` does not ask `isConnected` first, as
  // `publishIfConnected` does.
  liveState.bridge = { publish } as Partial<MqttBridge> as MqttBridge
  store.dispatch(setSessionField('user', { id: 9 }))
  store.dispatch(setSessionField('company', { company_id: 900 }))
  store.dispatch(setTripField('tripPath', []))
  setJob({ id: 7, user_id: 31 })
})
afterEach(() => {
  vi.restoreAllMocks()
  vi.useRealTimers()
})

/**
 * The company's id is the number 900 in the session but a text in the message.
 */
const envelope = { to_id: 31, trip_id: 7, company_id: '900', topic: 'users/900/31' }

test('the sender learns if a chat message was not sent', async () => {
  publish.mockRejectedValueOnce(new Error('There is no link'))
  expect(await sendMessage({ to_id: 31, tripId: 7, message: 'Hi' })).toBe(false)
  // Without a bridge, `publishToPeer` returns before it tries to publish. The case above fails
  // later, when the promise of `publish` rejects.
  liveState.bridge = undefined
  expect(await sendMessage({ to_id: 31, tripId: 7, message: 'Hi' })).toBe(false)
})

test("chat messages and other events go to the rider's inbox", async () => {
  expect(await sendMessage({ to_id: 31, tripId: 7, message: 'Hi' })).toBe(true)
  const body = { message: 'Hi', from_id: 9, to_id: 31 }
  expect(sent()).toEqual({ ...envelope, eventName: 'ReceiveMessage', body })

  // The timers are already a text. They lie under `body` within the event's own body, and are
  // still a text after that has been parsed.
  const timers = JSON.stringify([{ trip_status: 9, start: 100 }])
  sendMessageOverMqtt('onWaitingTimer', 7, 31, timers)
  expect(sent()).toEqual({
    ...envelope,
    eventName: 'onWaitingTimer',
    body: { body: timers, from_id: 9, to_id: 31 },
  })
})

test('a message that cannot be sent causes no error', async () => {
  publish.mockRejectedValueOnce(new Error('There is no link'))
  // Not awaited, as in `sendMessageOverMqtt`, which ignores the result. A rejection that
  // `publishToPeer` did not catch would surface as an unhandled error.
  sendMessage({ to_id: 31, tripId: 7, message: 'Hi' })
  expect(publish).toHaveBeenCalledOnce()
  liveState.bridge = undefined
  expect(() => sendMessage({ to_id: 31, tripId: 7, message: 'Hi' })).not.toThrow()
})

test.each<[rider: string, job: JobRecord, topic: string | undefined]>([
  ['the rider', { user_id: 31, requested_by: 32, customer_id: 33 }, 'users/900/31'],
  ['whoever has booked the trip', { requested_by: 32, customer_id: 33 }, 'users/900/32'],
  ['the customer', { customer_id: '33' }, 'users/900/33'],
  ['nobody', {}, undefined],
])("the driver's position is sent to %s", (_rider, job, topic) => {
  setJob({ id: 7, pricing: prices, ...job })
  sendLocation(fix)
  expect(publish.mock.lastCall?.[0]).toBe(topic)
  // If the job names nobody to send to, no fare is posted to the driver either.
  expect(faresPosted()).toHaveLength(topic ? 1 : 0)
})

test('the driver always sees the fare so far, but the rider only if the edition says so', () => {
  // The job's id is a text here and the path's `trip_id` a number. They must still be matched, or
  // the distance would be missing from the fare.
  setJob({ id: '7', user_id: 31, pricing: prices })
  // The duration is in milliseconds, so 90,000 are the 1.5 minutes in the sum below. The distance
  // to the pickup is not charged.
  const record = { trip_id: 7, path: [], distance: 10, pickUpDistance: 2, duration: 90_000 }
  // The record of trip 6 comes first, so taking the first record instead of the one for this trip
  // would charge 99 rather than 10.
  store.dispatch(setTripField('tripPath', [{ ...record, trip_id: 6, distance: 99 }, record]))
  sendLocation(fix)
  // Speed and accuracy of the fix are not passed on to the rider.
  const position = { latitude: 30, longitude: -40, from_id: 9 }
  expect(sent()).toEqual({ ...envelope, trip_id: '7', eventName: 'setLocation', body: position })

  vi.spyOn(EditionConfig, 'onTripPricing', 'get').mockReturnValue(true)
  sendLocation(fix)
  // 3 + 10 × 2 + 1.5 × 0.5
  const pricing = expect.objectContaining({ amount: 23.75 })
  expect(sent().body).toEqual({ ...position, distance: 10, pricing })
  expect(faresPosted()).toEqual([pricing, pricing])

  // Without prices there is no amount, but the rider still gets the distance.
  setJob({ id: 7, user_id: 31 })
  sendLocation(fix)
  expect(sent().body).toEqual({ ...position, distance: 10 })
})

test('the driver also sees the fare without a link, and before the first metre', () => {
  setJob({ id: 7, user_id: 31, pricing: prices })
  liveState.bridge = undefined
  sendLocation(fix)
  expect(faresPosted()).toEqual([expect.objectContaining({ amount: 3 })])
})

test.each([
  { unit: 'kilometre', distance_unit: 1, distance: 8.04672 },
  { unit: 'mile', distance_unit: 2, distance: 5 },
])('five miles are priced by the $unit if the company uses that unit', ({ distance_unit, distance }) => {
  vi.useFakeTimers()
  const config = getDefautDriverConfig()
  const format_config = { ...config.format_config, distance_unit }
  store.dispatch(setSessionField('company_config', { ...config, format_config }))
  setJob({ id: 7, user_id: 31, pricing: { pricing: { charge_per_kilometer: 1 } } })

  // Five miles in metres, divided by the metres of one degree of latitude: the end lies about
  // 0.0726 degrees north of the start.
  const end = { ...fix, latitude: 30 + 8046.72 / 110_852.45 }
  for (const place of [fix, end]) {
    recordTripPath(place, false)
    // Ten minutes pass after each place, so the five miles are driven at 30 miles an hour. The
    // time adds nothing to the fare, because only the distance has a price.
    vi.advanceTimersByTime(600_000)
  }
  sendLocation(end)
  // One unit costs 1, so the amount equals the distance in the company's unit: 8.05 for
  // kilometres, 5 for miles.
  expect(faresPosted()).toEqual([expect.objectContaining({ amount: expect.closeTo(distance, 2) })])
})
