import { afterEach, expect, test, vi } from 'vitest'
import { RemoteLogger } from '#/net/reports/RemoteLogger'
import { readLiveEvent } from './readLiveEvent'

const read = (eventName: unknown, body: unknown, envelope = {}) =>
  readLiveEvent(JSON.stringify({ eventName, body: JSON.stringify(body), ...envelope }))

const at = (pickup_location: object) => ({ locations: { pickup_location } })

afterEach(() => {
  vi.restoreAllMocks()
})

test.each<[string, unknown]>([
  ['onNewRequest', { trip: { trip_id: 5 } }],
  [
    'assignRequest',
    {
      request_time_out: '',
      surge: { factor: 2 },
      trip: {
        trip_id: '5',
        status: '3',
        notes: '',
        tags: ['pet'],
        locations: {
          pickup_location: { latitude: '48.1', longitude: -179, address: 'Dove Street', floor: 2 },
          dropoff_location: { latitude: '', address: '' },
          way_points: [],
        },
      },
    },
  ],
  ['RTonNewRequest', { trip: { trip_id: 5, is_schedule: 'Y', locations: {} } }],
  ['DLonNewRequest', { parcel: { parcel_id: 5 }, package_details: { image: '', is_box_measurement: true } }],
  ['CRonNewRequest', { cargo: { cargo_id: 'a5', estimated_fare: '9.50' } }],
  ['DELonOrder', { details: { id: '5', no_contact_delivery: false, order_items: [{}] } }],
  ['DLSreminder', { trip_id: 5, time: '10:30' }],
  ['DELonVendorPrepared', { details: { id: 5 } }],
  ['DLonMultiAssign', { trip_id: [5, 6] }],
  ['constructor', [1]],
])('%s passes whole: %j', (name, body) => {
  expect(read(name, body)?.body).toEqual(body)
})

test.each([undefined, null, ''])('a cancellation passes with %j for a body, and a request does not', body => {
  vi.spyOn(console, 'warn').mockReturnValue()
  expect(read('onUserCancel', null, { body })).toMatchObject({ body: undefined })
  expect(read('onNewRequest', null, { body })).toBeUndefined()
})

test('what is null is absent, at whatever depth it stands', () => {
  const place = { latitude: null, address: 'Quay' }
  const body = { user_id: null, trip: { trip_id: 5, notes: null, locations: { way_points: [null, place] } } }
  const expected = { trip: { trip_id: 5, locations: { way_points: [{ address: 'Quay' }] } } }
  // To the key: a request that comes again is known by being equal to the one that the phone has kept.
  expect(read('onNewRequest', body)?.body).toStrictEqual(expected)
})

test('a text that comes as a number reaches its readers as a text', () => {
  expect(read('ReceiveMessage', { message: 42 })?.body).toEqual({ message: '42' })
})

test.each<[string, unknown, string, object?]>([
  ['onNewRequest', null, 'the whole'],
  ['onNewRequest', { trip: { trip_id: ['end', 5] } }, 'trip.trip_id'],
  ['assignRequest', { trip: { trip_id: '' } }, 'trip.trip_id'],
  ['onNewRequest', { trip: { trip_id: 5, locations: { way_points: ['Dove'] } } }, 'way_points.0'],
  ['RTonNewRequest', { trip: { trip_id: 5, ...at({ address: { street: 'Dove' } }) } }, 'address'],
  ['DLonNewRequest', { parcel: { parcel_id: 5 }, package_details: { title: {} } }, 'title'],
  ['CRonNewRequest', { cargo: { cargo_id: 5, ...at({ latitude: 91 }) } }, 'latitude'],
  ['CRonNewRequest', { cargo: { cargo_id: 5, ...at({ longitude: 'east' }) } }, 'longitude'],
  ['DELonOrder', { id: 5, details: { id: 5, vendor_details: { location: { title: [] } } } }, 'title'],
  ['Sreminder', { trip: { trip_id: 5, notes: {} } }, 'notes'],
  ['CRSreminder', { trip_number: {} }, 'trip_number'],
  ['ReceiveMessage', { message: { text: 'Dove' } }, 'message'],
  ['ReceiveMessage', { message: 'Dove' }, 'trip_id', { trip_id: {} }],
  ['onUserCancel', { trip_id: [5] }, 'Unfit'],
  ['DELonUserCancel', { details: { id: {} } }, 'Unfit'],
])('%s is dropped and logged, without its words: %j', (name, body, where, envelope) => {
  vi.spyOn(console, 'warn').mockReturnValue()
  const log = vi.spyOn(RemoteLogger, 'e').mockReturnValue()
  expect(read(name, body, envelope)).toBeUndefined()
  expect(log.mock.calls[0]?.[1].errorMsg).toContain(where)
  expect(JSON.stringify(log.mock.calls)).not.toContain('Dove')
})
