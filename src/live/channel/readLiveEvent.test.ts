/*
 * Feeds messages to `readLiveEvent` as text and checks what is left of them. Three outcomes are
 * told apart: a body is kept whole, loses only its unfit or empty fields, or is dropped with a log
 * entry because something indispensable is wrong, such as the id of a request. The limit on long
 * texts is also checked where they arrive by other ways, through `readLine`, `wordsOf` and
 * `readJson`. The last test generates odd records, to show that a valid id is enough for an offer
 * to be read.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { readJson } from '#/base/readJson'
import { readLine } from '#/live/events/chatLines'
import { RemoteLogger } from '#/net/reports/RemoteLogger'
import { wordsOf } from '#/platform/pushMessage'
import { readLiveEvent } from './readLiveEvent'

/**
 * The body is turned into JSON twice, because the envelope carries it as a text. `envelope` is
 * spread last, so a test can replace even the body with a raw value.
 */
const read = (eventName: unknown, body: unknown, envelope = {}) =>
  readLiveEvent(JSON.stringify({ eventName, body: JSON.stringify(body), ...envelope }))

const at = (pickup_location: object) => ({ locations: { pickup_location } })

afterEach(() => {
  vi.restoreAllMocks()
})

// Ids and numbers may come as texts, and fields such as `floor` must survive. `constructor` is not
// an event, but every plain object inherits a property of that name. A careless lookup in
// `liveEvents` would find it, whereas the body of an unknown event has to pass unchecked.
test.each<[string, unknown]>([
  ['onNewRequest', { trip: { trip_id: 5 } }],
  [
    'assignRequest',
    {
      surge: { factor: 2 },
      trip: {
        trip_id: '5',
        status: '3',
        tags: ['pet'],
        locations: {
          pickup_location: { latitude: '48.1', longitude: -179, address: 'Dove Street', floor: 2 },
          dropoff_location: {},
          way_points: [],
        },
      },
    },
  ],
  ['RTonNewRequest', { trip: { trip_id: 5, is_schedule: 'Y', locations: {} } }],
  ['DLonNewRequest', { parcel: { parcel_id: 5 }, package_details: { is_box_measurement: true } }],
  ['CRonNewRequest', { cargo: { cargo_id: 'a5', estimated_fare: '9.50' } }],
  ['DELonOrder', { details: { id: '5', no_contact_delivery: false, order_items: [{}] } }],
  ['DLSreminder', { trip_id: 5, time: '10:30' }],
  ['DELonVendorPrepared', { details: { id: 5 } }],
  ['DLonMultiAssign', { trip_id: [5, 6] }],
  ['constructor', [1]],
])('all fields of %s are kept: %j', (name, body) => {
  expect(read(name, body)?.body).toEqual(body)
})

test.each([undefined, null, ''])('a cancellation may have %j as its body, but a request may not', body => {
  // The dropped request writes a warning, which would only clutter the output of the tests.
  vi.spyOn(console, 'warn').mockReturnValue()
  expect(read('onUserCancel', null, { body })).toMatchObject({ body: undefined })
  expect(read('onNewRequest', null, { body })).toBeUndefined()
})

test.each([null, ''])('fields that are %j are removed at any depth', empty => {
  const place = { latitude: empty, address: 'Quay' }
  // An empty entry of a list is removed too, not left as a gap: of these two way points, one
  // remains.
  const locations = { dropoff_location: empty, way_points: [empty, place] }
  const body = { user_id: empty, trip: { trip_id: 5, notes: empty, locations } }
  const expected = { trip: { trip_id: 5, locations: { way_points: [{ address: 'Quay' }] } } }
  // The keys must be gone as well, because a repeated request is recognised by being equal to the one that the phone
  // has kept.
  expect(read('onNewRequest', body)?.body).toStrictEqual(expected)
})

test('a chat message that consists of a number is read as text', () => {
  expect(read('ReceiveMessage', { message: 42 })?.body).toEqual({ message: '42' })
})

const record = JSON.stringify({ trip_id: 5, driver_id: 31 })

// `carry` returns whatever holds the text, be it a string or a whole record. The test compares the
// results for two texts, so it need not know their shape.
test.each<[string, (text: string) => unknown]>([
  ['a chat line', message => read('ReceiveMessage', { message })?.body],
  ['a chat line in a push message', message => readLine({ data: record, message })?.text],
  ['the notice of a push message', message => wordsOf({ message }, '').message],
  ["a request's note", notes => read('onNewRequest', { trip: { trip_id: 5, notes } })?.body],
  ["the note in the job's record", trip_notes => readJson(JSON.stringify({ trip_notes }))],
  ["a customer's name", first_name => readJson(JSON.stringify({ customer: { first_name } }))],
  ['the address of a stop', address => readJson(JSON.stringify({ way_points: [{ address }] }))],
  ['the name of a load', package_type => readJson(JSON.stringify({ package_type }))],
])('%s is cut if it is so long that the page would stand still, but no emoji in half', (_name, carry) => {
  // The limit is 2000 UTF-16 units. After 1999 letters one unit is left, but the emoji needs two,
  // so it must go entirely, and the result equals that of the 1999 letters alone. The single-unit
  // character in the last check just fits as number 2000.
  const most = 'W'.repeat(1999)
  expect(carry(`${most}😀${most.repeat(50)}`)).toEqual(carry(most))
  expect(JSON.stringify(carry(`${most}ሰ`))).toContain(`${most}ሰ`)
})

test('the picture of a parcel and what the driver himself has noted are never cut', () => {
  // Far above the limit of 2000 that applies to the texts in the test before.
  const long = 'W'.repeat(9000)
  const body = { parcel: { parcel_id: 5 }, package_details: { image: long }, pickup_notes: long }
  expect(read('DLonNewRequest', body)?.body).toEqual(body)
})

// A field is unfit if its type is wrong or its value impossible, like a latitude of 91. It goes
// alone: the stop keeps its place in the record even if nothing is left in it.
test.each<[string, object, object]>([
  ['RTonNewRequest', { trip: { trip_id: 5, ...at({ address: {} }) } }, { trip: { trip_id: 5, ...at({}) } }],
  [
    'onNewRequest',
    { trip: { trip_id: 5, locations: { way_points: ['Dove', { address: 'Quay' }] } } },
    { trip: { trip_id: 5, locations: { way_points: [{ address: 'Quay' }] } } },
  ],
  [
    'CRonNewRequest',
    { cargo: { cargo_id: 5, ...at({ latitude: 91, longitude: 'east' }) }, package_details: 'none' },
    { cargo: { cargo_id: 5, ...at({}) } },
  ],
  ['DELonOrder', { details: { id: 5, other_details: 'none' } }, { details: { id: 5 } }],
  ['Sreminder', { time: 3, trip: { trip_id: {} } }, { time: 3 }],
  ['onUserCancel', { trip_id: [5] }, {}],
])('only the wrong fields of %s are removed: %j', (name, body, expected) => {
  // The envelope's `trip_id` is unfit as well and falls back to undefined. Its key stays, because
  // `withoutAbsent` is applied only to the body, and `toStrictEqual` tells the two apart.
  expect(read(name, body, { trip_id: {} })).toStrictEqual({
    eventName: name,
    trip_id: undefined,
    body: expected,
  })
})

test.each<[string, unknown, string]>([
  ['onNewRequest', null, 'the whole'],
  ['onNewRequest', { trip: { trip_id: ['end', 5] } }, 'trip.trip_id'],
  ['assignRequest', { trip: { trip_id: '' } }, 'trip.trip_id'],
  ['ReceiveMessage', { message: { text: 'Dove' } }, 'message'],
])('%s is dropped and logged, but not what it says: %j', (name, body, where) => {
  vi.spyOn(console, 'warn').mockReturnValue()
  const log = vi.spyOn(RemoteLogger, 'e').mockReturnValue()
  expect(read(name, body)).toBeUndefined()
  // An issue without a path concerns the body itself and is logged as 'the whole'.
  expect(log.mock.calls[0]?.[1].errorMsg).toContain(where)
  // 'Dove' is what the chat message in the last row says. Only the path of a wrong field may be
  // logged, since its value could be a rider's own words.
  expect(JSON.stringify(log.mock.calls)).not.toContain('Dove')
})

const place = { latitude: 48.1, longitude: 11.5, address: 'Quay' }
const job = {
  status: 2,
  is_schedule: 0,
  vehicle_type_id: 3,
  notes: 'Ring twice',
  payment_mode: 1,
  estimated_fare: 12.5,
  locations: { pickup_location: place, dropoff_location: place, way_points: [place] },
}
const package_details = { package_type: 'Box', is_box_measurement: true, weight: 2, image: 'box.png' }
const sent = { driver_id: 9, user_id: 31, request_time_out: 30, package_details }
const trip = { ...job, trip_number: 105, no_of_passenger: 2 }
const order = {
  order_number: 105,
  vendor_details: { location: { ...place, title: 'Stew' } },
  other_details: { est_pickup_distance: 300 },
  delivery_location_details: { delivery_latitude: 48.1, delivery_address: 'Quay' },
  final_fare: 12.5,
}

/** Copies of the record. In each of them, one field has one of the odd values that a server may send. */
function oddOnes(record: object): object[] {
  return Object.entries(record).flatMap(([name, value]) => {
    // A field without fields of its own gives eight copies: `{ weight: 2 }` becomes one each with
    // undefined, null, '', '2', 7, [2], {} and []. `JSON.stringify` leaves out the undefined one,
    // so that copy tests an absent field. An object or a list adds the variants of its own
    // content.
    const written = [undefined, null, '', String(value), 7, [value], {}, [], ...oddFields(value)]
    return written.map(odd => ({ ...record, [name]: odd }))
  })
}
/**
 * Calls `oddOnes` in turn, so the two descend through the record together until they reach values
 * that are not objects.
 */
const oddFields = (value: unknown) => (value && typeof value === 'object' ? oddOnes(value) : [])

test.each<[string, string, id: object, object]>([
  ['onNewRequest', 'trip', { trip_id: 5 }, trip],
  ['assignRequest', 'trip', { trip_id: 5 }, trip],
  ['RTonNewRequest', 'trip', { trip_id: 5 }, trip],
  ['DLonNewRequest', 'parcel', { parcel_id: 5 }, { ...job, parcel_number: 105, box_price: 1 }],
  ['CRonNewRequest', 'cargo', { cargo_id: 5 }, { ...job, cargo_number: 105 }],
  ['DELonOrder', 'details', { id: 5 }, order],
])(
  '%s can be read no matter what its fields hold, if only the id of its %s is valid',
  (name, field, id, offered) => {
    // First the offer itself is varied, then the fields around it. The valid id or the sound offer
    // is spread last, so that no odd value can take its place.
    const bodies = [
      ...oddOnes(offered).map(odd => ({ ...sent, [field]: { ...odd, ...id } })),
      ...oddOnes(sent).map(odd => ({ ...odd, [field]: { ...offered, ...id } })),
    ]
    // Filtering instead of checking one by one makes a failure list the very bodies that were
    // refused.
    expect(bodies.filter(body => !read(name, body))).toEqual([])
  },
)
