/*
 * Fits the cargo calls of the server to the `JobService` shape, on top of the defaults that all
 * deliveries share.
 */
import { RIDE_ALREADY_CANCELED, TRIP_TYPE_CARGO } from '#/config/codes/Constants'
import type { CargoRecord } from '#/core/records/cargo'
import { deliveryService, ENDED_ELSEWHERE } from '#/jobs/Delivery/deliveryJob'
import type { JobService } from '#/jobs/OnTrip/JobService'
import { CargoTripApi } from '#/net/clients/CargoTripApi'
import { showToast } from '#/ui/dialogs/toasts'

/**
 * The spread must stay first, so that the entries below it replace the shared ones.
 */
export const cargoService: JobService<CargoRecord> = {
  ...deliveryService({ type: TRIP_TYPE_CARGO, showOtherReason: false }),
  route: 'CargoOnTrip',
  cancelEvents: { CRonUserCancel: 'customer_cancelled_trip', CRonAdminCancel: 'admin_cancelled_trip' },
  announce: showToast,
  endingCodes: { step: () => [RIDE_ALREADY_CANCELED], end: ENDED_ELSEWHERE },
  followsLink: false,

  load: (id, onJob, onError) => CargoTripApi.getTripDetails(id, ({ cargo }) => onJob(cargo), onError),

  // The id is not passed on here, so `fields` has to carry whatever names the job.
  step: ({ status, fields }, ...answers) =>
    CargoTripApi.updateTripStatus({ ...fields, cargo_status: status }, ...answers),

  // `cargo_fare` comes last and so wins over a fare in `fields`.
  end: ({ id, fields, meterFare }, ...answers) =>
    CargoTripApi.completeTrip({ cargo_id: id, ...fields, cargo_fare: meterFare }, ...answers),
}
