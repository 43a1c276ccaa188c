import * as v from 'valibot'
import { isId } from '#/base/ids'
import { ApiEndpoints } from '#/net/request/ApiEndpoints'
import { SocketEvents } from '#/net/request/SocketEvents'

// The shapes name what the application reads, and are as wide as the servers are: a job that is dropped is a job lost.
// Only the id of an offered job must be there. Numbers may come as texts, and fields that are not named are kept.

const numberOrText = v.union([v.number(), v.string()])

const jobId = v.custom(isId)
/** An id, an amount, a count or a code. */
const value = v.nullish(numberOrText)
const words = v.pipe(numberOrText, v.transform(String))
const text = v.nullish(words)
const flag = v.nullish(v.union([v.boolean(), numberOrText]))

const record = <Entries extends v.ObjectEntries>(entries: Entries) => v.nullish(v.looseObject(entries))

/** The map throws at a place that is not on the globe. An empty text stands for no place. */
const degrees = (most: number) =>
  v.nullish(
    v.pipe(
      numberOrText,
      v.check(given => Math.abs(Number(given)) <= most),
    ),
  )

const placeFields = { latitude: degrees(90), longitude: degrees(180), address: text }
const place = record(placeFields)

const jobFields = {
  status: value,
  is_schedule: flag,
  vehicle_type_id: value,
  notes: text,
  payment_mode: value,
  wallet_id: value,
  estimated_fare: value,
  locations: record({
    pickup_location: place,
    dropoff_location: place,
    way_points: v.nullish(v.array(v.looseObject(placeFields))),
  }),
}

const trip = v.looseObject({
  ...jobFields,
  trip_id: jobId,
  trip_number: value,
  no_of_passenger: value,
  trip_luggage: value,
})

const parcel = v.looseObject({ ...jobFields, parcel_id: jobId, parcel_number: value, box_price: value })

const cargo = v.looseObject({ ...jobFields, cargo_id: jobId, cargo_number: value })

const package_details = record({
  title: text,
  package_type: text,
  image: text,
  is_box_measurement: flag,
  weight_unit: value,
  weight: value,
  length: value,
  height: value,
  width: value,
})

const order = v.looseObject({
  id: jobId,
  order_number: value,
  delivery_status: value,
  vendor_status: value,
  customer_id: value,
  vendor_id: value,
  partner_id: value,
  request_time_out: value,
  payment_mode: value,
  wallet_id: value,
  total_items: value,
  final_fare: value,
  final_amount: value,
  customer_notes: text,
  no_contact_delivery: flag,
  vendor_details: record({ location: record({ ...placeFields, title: text }) }),
  other_details: record({ est_pickup_distance: value }),
  delivery_location_details: record({
    delivery_latitude: degrees(90),
    delivery_longitude: degrees(180),
    delivery_address: text,
  }),
})

const requestFields = { driver_id: value, user_id: value, request_time_out: value }
const laterJobFields = { trip_id: value, trip_number: value, time: value }
const reminderFields = { ...requestFields, ...laterJobFields, confirmation: flag }

const tripRequest = v.looseObject({ ...requestFields, trip })

/** News of a job that the driver knows. A body that is no record names no job, and its screen then asks the server. */
const jobNews = v.union([
  record({
    trip_id: value,
    parcel_id: value,
    cargo_id: value,
    from_id: value,
    details: record({ id: value }),
  }),
  flag,
])

const newsOfJobs = [
  ApiEndpoints.SOCKET_ON_REQUEST_CANCELLED,
  ApiEndpoints.SOCKET_ON_REQUEST_CANCELLED_BY_ADMIN,
  SocketEvents.SOCKET_ON_CANCEL_VEHICLE_TYPE_CHANGE_REQUEST,
  SocketEvents.SOCKET_ON_CANCEL_LUGGAGE_CHANGE_REQUEST,
  SocketEvents.SOCKET_ON_WAITING_TIMER,
  ApiEndpoints.SOCKET_RENTAL_ON_CANCEL_RIDE_BY_USER,
  ApiEndpoints.SOCKET_RENTAL_ON_CANCEL_RIDE_BY_ADMIN,
  SocketEvents.SOCKET_RENTAL_ON_CANCEL_VEHICLE_TYPE_CHANGE_REQUEST,
  ApiEndpoints.SOCKET_PARCEL_DELIVERY_ON_CANCEL_RIDE_BY_USER,
  ApiEndpoints.SOCKET_PARCEL_DELIVERY_ON_CANCEL_RIDE_BY_ADMIN,
  ApiEndpoints.SOCKET_CARGO_DELIVERY_ON_CANCEL_RIDE_BY_USER,
  ApiEndpoints.SOCKET_CARGO_DELIVERY_ON_CANCEL_RIDE_BY_ADMIN,
  ApiEndpoints.SOCKET_ON_CANCEL_ORDER_BY_USER,
  ApiEndpoints.SOCKET_ON_ORDER_ADMIN_CANCEL,
  ApiEndpoints.SOCKET_ON_VENDOR_ACCEPT_RIDE,
  ApiEndpoints.SOCKET_ON_VENDOR_REJECT_RIDE,
  ApiEndpoints.SOCKET_ON_VENDOR_CANCEL_RIDE,
  ApiEndpoints.SOCKET_ON_VENDOR_PREPARED_RIDE,
  SocketEvents.SOCKET_ON_PARTNER_APPROACHING,
  // These come as push messages, but their listeners would hear them from the inbox too.
  ApiEndpoints.SOCKET_ON_DESTINATON_CHANGE,
  'driver_change',
  'luggage_change',
  'vehicletype_change',
  'r_vehicletype_change',
]

/** The shape of each event's body, by the event's name. An event of whose body nothing is read needs none. */
export const eventShapes: ReadonlyMap<string, v.GenericSchema> = new Map<string, v.GenericSchema>([
  ['onNewRequest', tripRequest],
  [ApiEndpoints.SOCKET_QUEUE_ASSIGN_REQUEST, tripRequest],
  [ApiEndpoints.SOCKET_RENTAL_NEW_REQUEST, tripRequest],
  [
    ApiEndpoints.SOCKET_PARCEL_DELIVERY_NEW_REQUEST,
    v.looseObject({ ...requestFields, parcel, package_details }),
  ],
  [
    ApiEndpoints.SOCKET_CARGO_DELIVERY_NEW_REQUEST,
    v.looseObject({ ...requestFields, cargo, package_details }),
  ],
  [ApiEndpoints.SOCKET_FOOD_NEW_REQUEST, v.looseObject({ details: order })],

  [ApiEndpoints.SOCKET_SCHEDULE_ON_REMINDER, record({ ...reminderFields, trip: v.nullish(trip) })],
  [
    ApiEndpoints.SOCKET_PARCEL_DELIVERY_SCHEDULE_ON_REMINDER,
    record({ ...reminderFields, parcel: v.nullish(parcel), package_details }),
  ],
  [ApiEndpoints.SOCKET_RENTAL_SCHEDULE_ON_REMINDER, record(laterJobFields)],
  [ApiEndpoints.SOCKET_CARGO_DELIVERY_SCHEDULE_ON_REMINDER, record(laterJobFields)],

  [
    SocketEvents.SOCKET_ON_CHAT_ON_MESSAGE_RECEIVE,
    v.looseObject({ message: words, from_id: value, trip_id: value }),
  ],
  ...newsOfJobs.map(name => [name, jobNews] as const),
])
