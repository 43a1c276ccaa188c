/*
 * Describes the parcel service to the shared delivery code and adds what is special to parcels:
 * return or replacement, a price for a box, and several bookings at once for later. The
 * parcelService object is the centre: routes, desk actions and the proof panel are all built from
 * it, and the shared code calls back into its functions with a job. Statuses are numbers of the
 * parcel's own, which its stages translate into the common ones.
 */
import { sendToInbox } from '../../core/broker.ts'
import type { DeskAction } from '../../core/DeskAction.ts'
import { type Driver, driverWithId } from '../../core/drivers.ts'
import type { Feature } from '../../core/Feature.ts'
import { refusal, success } from '../../core/http.ts'
import type { Route } from '../../core/Route.ts'
import { SERVICE } from '../../core/services.ts'
import { typesFor } from '../../core/vehicles.ts'
import type { World } from '../../core/World.ts'
import { forJobOf, type JobAnswer } from '../../jobs/answers.ts'
import type { Delivery, DeliveryService, Wishes } from '../../jobs/deliveries.ts'
import { bookDelivery, deliveryRecord, deliveryRequest, pastDelivery, payers } from '../../jobs/deliveries.ts'
import { deliveryRequestAction, deliveryRoutes, proofPanel } from '../../jobs/deliveryRoutes.ts'
import { type Booking, paymentOf, rideStages, usualSteps } from '../../jobs/Job.ts'
import { bookingOf, offer } from '../../jobs/offers.ts'
import { confirmSchedule, giveScheduleBack, remindAction } from '../../jobs/reminders.ts'

/**
 * RETURN and REPLACE are on the way back, RETURNED and REPLACED are the ends of those ways. The
 * stages in parcelService must have an entry for each of the four.
 */
const [ON_BOARD, RETURN, REPLACE, RETURNED, REPLACED] = [5, 16, 17, 18, 19]

const loads = {
  Documents: { package_type: 'Documents', is_box_measurement: false, image: null },
  'Small box': {
    package_type: 'Small box',
    is_box_measurement: true,
    image: null,
    length: 30,
    height: 15,
    width: 20,
    weight: 2,
    weight_unit: 1,
  },
}

/**
 * Tells whether the parcel is on its way back to the sender; detour uses it to lead the driver to
 * the pickup point.
 */
const isGoingBack = ({ status }: Delivery) => status === RETURN || status === REPLACE

const parcelService: DeliveryService = {
  type: SERVICE.parcel,
  word: 'parcel',
  idParams: ['parcel_id'],
  statusParam: 'parcel_status',
  stages: {
    ...rideStages,
    [RETURN]: 'in progress',
    [REPLACE]: 'in progress',
    [RETURNED]: 'completed',
    [REPLACED]: 'completed',
  },
  steps: { ...usualSteps, 'in progress': ['in progress'] },
  events: {
    request: 'DLonNewRequest',
    cancelledByRider: 'DLonUserCancel',
    cancelledByAdmin: 'DLonAdminCancel',
    broadcast: 'DLonBroadcastRequest',
  },
  prices: { base: 4, minimum: 4.5, distance: 2, minute: 0.1, scheduling: 1 },
  collectsFirst: true,
  naming: ({ id }) => ({ parcel_id: id }),
  // The pickup becomes an extra stop only during a return or replacement. In other statuses there
  // is no detour.
  detour: job => (isGoingBack(job) ? [job.booking.pickup] : undefined),
  requestOf: job =>
    deliveryRequest('parcel', job, {
      ...paymentOf(job),
      notes: job.booking.notes,
      box_price: job.details.extra,
    }),
  recordOf: job => ({
    ...deliveryRecord(job),
    parcel_number: job.id,
    parcel_status: job.status,
    notes: job.booking.notes,
    is_scheduled: job.booking.isScheduled ? 1 : 0,
    request_time: new Date(job.due).toISOString(),
    parcel_fare_json: { box_price: job.details.extra },
  }),
}

/**
 * Without wishes the booking gets its defaults. The load is always the small box; the choice of a
 * load belongs to the request action further down.
 */
const bookParcel = (world: World, driver: Driver, wishes?: Partial<Booking>) =>
  bookDelivery(world, parcelService, driver, bookingOf(world, wishes), { load: loads['Small box'] })

/** Only a parcel that was picked up can go back, and a parcel that is being returned cannot set out again. */
function objection({ status }: Delivery, wanted: number): string | undefined {
  // Back on board is allowed from any status but RETURN, so a replacement can set out again: 17 to
  // 5 passes, 16 to 5 does not. Every other wanted status must start from ON_BOARD, so 5 to 16
  // passes and 16 to 17 does not.
  const isAllowed = wanted === ON_BOARD ? status !== RETURN : status === ON_BOARD
  return isAllowed ? undefined : `A parcel cannot go from ${status} to ${wanted}`
}

const vehicleTypeRoute: Route = {
  method: 'GET',
  path: 'v3.2/parcel/vehicle/type/detail/:vehicle_type_id',
  answer(_, { params }) {
    // Looks only among the types that carry parcels, so the id of a vehicle for another service is
    // refused like an unknown one. The id in the path is text and has to become a number for the
    // comparison.
    const type = typesFor(SERVICE.parcel).find(({ id }) => id === Number(params.vehicle_type_id))
    return type ? success({ vehicle_type_title: type.title }) : refusal('No such vehicle carries parcels')
  },
}

/**
 * Accepting and giving back a scheduled parcel differ only in the last part of the path and in the
 * answer, so both routes are made here.
 */
const scheduleRoute = (path: string, answer: JobAnswer): Route => ({
  method: 'PUT',
  path: `v3.2/parcel/${path}/:parcel_id`,
  needs: ['driver_id'],
  answer: forJobOf(parcelService, answer),
})

const assign: DeskAction = {
  name: 'parcel-assign',
  label: 'Assign several parcels for later',
  fields: () => ({ driver: '1', parcels: 2, minutes: 30 }),
  labels: { minutes: 'minutes later' },
  run(world, fields) {
    const driver = driverWithId(world, fields.driver)
    const wishes = { isScheduled: true, isAccepted: true, minutesAhead: Number(fields.minutes) }
    // All parcels are booked before the single message goes out, so they exist when the driver
    // hears of them. The message itself names none. With the default fields there are two jobs,
    // each 30 minutes ahead, and their ids are returned once the message is sent.
    const jobs = Array.from({ length: Number(fields.parcels) }, () => bookParcel(world, driver, wishes))
    return sendToInbox(world, String(driver.user.id), 'DLonMultiAssign', {}).then(() =>
      jobs.map(({ id }) => id),
    )
  },
}

const request = deliveryRequestAction(parcelService, {
  label: 'Let a sender ask for a courier',
  fields: { load: 'Small box', payer: 'the recipient', box: 0 },
  labels: { payer: 'cash is paid by', box: 'price of a box' },
  choices: { load: Object.keys(loads), payer: Object.keys(payers) },
  // The form holds names, the booking needs values: "Small box" is exchanged for its record in
  // loads. The cast holds because the choices above are the keys of that object.
  wishesOf: ({ load, payer, box }) => ({
    load: loads[load as keyof typeof loads],
    payer: payer as Wishes['payer'],
    extra: Number(box),
  }),
})

export const pastParcel = pastDelivery(parcelService, 2, Object.values(loads))

export const parcel: Feature = {
  title: 'Parcel',
  routes: [
    ...deliveryRoutes(parcelService, {
      objection,
      // completion_type serves as an index: 1 gives RETURNED and 2 gives REPLACED. With 0, or
      // without the parameter, the result is undefined and no special end is chosen.
      endStatus: ({ completion_type }) => [undefined, RETURNED, REPLACED][Number(completion_type)],
      extraField: 'parcel_extracharge_amount',
    }),
    vehicleTypeRoute,
    scheduleRoute('schedule_accept', confirmSchedule),
    scheduleRoute('schedule_cancel', giveScheduleBack),
  ],
  actions: [
    request,
    assign,
    remindAction(parcelService, {
      name: 'parcel-remind',
      label: 'Remind of a scheduled parcel',
      event: 'DLSreminder',
    }),
  ],
  panels: [proofPanel(parcelService, 'Proofs of parcels')],
  offer: {
    service: SERVICE.parcel,
    // Books a new parcel for each offer, with default wishes.
    send: (world, driver) => offer(world, bookParcel(world, driver)),
  },
}
