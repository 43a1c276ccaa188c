/*
 * Sets up cargo deliveries by describing them once, as a service with its names, events, prices
 * and records. That description goes to the shared delivery code, which makes the routes, the desk
 * actions, the proof panel and the bookings from it. What is special to cargo here is the type of
 * load and the charge for a helper.
 */
import type { Feature } from '../../core/Feature.ts'
import { SERVICE } from '../../core/services.ts'
import type { DeliveryService } from '../../jobs/deliveries.ts'
import { bookDelivery, deliveryRecord, deliveryRequest, pastDelivery } from '../../jobs/deliveries.ts'
import { deliveryRequestAction, deliveryRoutes, proofPanel } from '../../jobs/deliveryRoutes.ts'
import { rideStages, usualSteps } from '../../jobs/Job.ts'
import { bookingOf, offer } from '../../jobs/offers.ts'
import { remindAction } from '../../jobs/reminders.ts'

const FURNITURE = 'Furniture'

const cargoService: DeliveryService = {
  type: SERVICE.cargo,
  word: 'cargo',
  idParams: ['cargo_id'],
  statusParam: 'cargo_status',
  stages: rideStages,
  steps: usualSteps,
  events: {
    request: 'CRonNewRequest',
    cancelledByRider: 'CRonUserCancel',
    cancelledByAdmin: 'CRonAdminCancel',
  },
  prices: { base: 12, minimum: 12.5, distance: 3, minute: 0.1, scheduling: 0 },
  // The name is the one in idParams, so both must change together.
  naming: ({ id }) => ({ cargo_id: id }),
  requestOf: job => deliveryRequest('cargo', job),
  // The shared record comes first, and the cargo fields are laid over it. An untimed job has no
  // request_time at all, because spreading false adds nothing.
  recordOf: job => ({
    ...deliveryRecord(job),
    cargo_number: job.id,
    cargo_status: job.status,
    is_schedule: job.booking.isScheduled ? 'Y' : 'N',
    ...(!job.details.isUntimed && { request_time: new Date(job.due).toISOString() }),
  }),
}

export const pastCargo = pastDelivery(cargoService, 1, [{ package_type: FURNITURE }])

export const cargo: Feature = {
  title: 'Cargo',
  routes: deliveryRoutes(cargoService, { extraField: 'helper_charge' }),
  actions: [
    deliveryRequestAction(cargoService, {
      label: 'Let a sender ask for a van',
      fields: { load: FURNITURE, helper: 0, timed: 'Y' },
      labels: { helper: 'charge for a helper', timed: 'says for when' },
      // Turns the desk's entries into wishes for the booking: a helper of 15 becomes an extra of
      // 15. Only an exact N makes the request untimed; any other entry leaves it timed.
      wishesOf: ({ load = FURNITURE, helper, timed }) => ({
        load: { package_type: load },
        extra: Number(helper),
        isUntimed: timed === 'N',
      }),
    }),
    remindAction(cargoService, {
      name: 'cargo-remind',
      label: 'Remind of scheduled cargo',
      event: 'CRSreminder',
    }),
  ],
  panels: [proofPanel(cargoService, 'Proofs of cargo')],
  offer: {
    service: SERVICE.cargo,
    // This offer names only the load, with no helper charge.
    send: (world, driver) =>
      offer(
        world,
        bookDelivery(world, cargoService, driver, bookingOf(world), { load: { package_type: FURNITURE } }),
      ),
  },
}
