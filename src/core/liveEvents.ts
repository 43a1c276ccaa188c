import * as v from 'valibot'
import { cutText } from '#/base/cutText'
import { type Id, isId } from '#/base/ids'

// These schemas check the messages from the server. They name the fields that the application reads, and they are
// tolerant, because a dropped message may be a lost job. Only the id of an offered job and the text of a chat message
// must be there. Numbers may come as texts, and unknown fields are kept. If a single field does not fit, only that
// field is dropped.

const numberOrText = v.union([v.number(), v.string()])

/** An optional field. A value that does not fit counts as missing. */
const maybe = <Shape extends v.GenericSchema>(shape: Shape) => v.fallback(v.optional(shape), undefined)

/** A list. Entries that do not fit are dropped. */
const list = <Shape extends v.GenericSchema>(shape: Shape) =>
  maybe(
    v.pipe(
      v.array(maybe(shape)),
      v.transform(entries => entries.filter(entry => entry !== undefined)),
    ),
  )

const jobId = v.custom<Id>(isId)
/** An id, an amount, a count or a code. */
const value = maybe(numberOrText)
const words = v.pipe(numberOrText, v.transform(String))
const text = maybe(words)
const flag = maybe(v.union([v.boolean(), numberOrText]))

const record = <Entries extends v.ObjectEntries>(entries: Entries) => maybe(v.looseObject(entries))

/** A coordinate. It must lie on the globe, because the map throws at any other place. */
const degrees = (most: number) =>
  maybe(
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
    way_points: list(v.looseObject(placeFields)),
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

/** News about a job that the driver has or is offered. If the message does not name it, the phone asks the server. */
const jobNews = record({
  trip_id: value,
  parcel_id: value,
  cargo_id: value,
  from_id: value,
  details: record({ id: value }),
})

/** Events of which the driver is told whatever screen is open. Each has a row in `dispatchLiveEvent`. */
const dispatchedEvents = {
  onNewRequest: tripRequest,
  assignRequest: tripRequest,
  RTonNewRequest: tripRequest,
  DLonNewRequest: v.looseObject({ ...requestFields, parcel, package_details }),
  CRonNewRequest: v.looseObject({ ...requestFields, cargo, package_details }),
  DELonOrder: v.looseObject({ details: order }),

  Sreminder: record({ ...reminderFields, trip: maybe(trip) }),
  DLSreminder: record({ ...reminderFields, parcel: maybe(parcel), package_details }),
  RSreminder: record(laterJobFields),
  CRSreminder: record(laterJobFields),

  onBroadcastRequest: record({ is_scheduled: maybe(v.unknown()) }),
  DLonBroadcastRequest: v.unknown(),
  DLonMultiAssign: v.unknown(),
  DELonMultiAssign: v.unknown(),

  ReceiveMessage: v.looseObject({
    message: v.pipe(words, v.transform(cutText)),
    from_id: value,
    trip_id: value,
  }),

  onUserCancel: jobNews,
  onAdminCancel: jobNews,
  RTonUserCancel: jobNews,
  RTonAdminCancel: jobNews,
  DLonUserCancel: jobNews,
  DLonAdminCancel: jobNews,
  DELonUserCancel: jobNews,
  CRonUserCancel: jobNews,
  CRonAdminCancel: jobNews,
  DELonAdminCancel: jobNews,
  DELonVendorAccept: jobNews,
  DELonVendorReject: jobNews,
  DELonVendorCancel: jobNews,
  DELonVendorPrepared: jobNews,
}

/** All events that may come over the live link, with the schemas of their bodies. */
export const liveEvents = {
  ...dispatchedEvents,

  // Only open screens listen to these.
  CancelVehicleTypeChange: jobNews,
  CancelLuggageChange: jobNews,
  RCancelVehicleTypeChange: jobNews,
  onWaitingTimer: jobNews,
  DELonApproaching: jobNews,
  RTacceptRequest: v.unknown(),
  // These usually come as push messages, but may also come over the live link.
  destination_change: jobNews,
  driver_change: jobNews,
  luggage_change: jobNews,
  vehicletype_change: jobNews,
  r_vehicletype_change: jobNews,
}

export type LiveEventName = keyof typeof liveEvents
export type DispatchedEventName = keyof typeof dispatchedEvents
export type LiveEventBody<Name extends LiveEventName> = v.InferOutput<(typeof liveEvents)[Name]>

/** The events with news about a job that the driver has or is offered. */
export type JobNewsName = {
  [Name in LiveEventName]: (typeof liveEvents)[Name] extends typeof jobNews ? Name : never
}[LiveEventName]

/** Looks only at own keys, because the name comes from outside and may be "constructor". */
export const isLiveEvent = (name: string): name is LiveEventName => Object.hasOwn(liveEvents, name)
