/*
 * Ties a ride request to the shared request popup: it supplies the record, the acknowledgement and
 * the calls that send the driver's answer. Acknowledging also starts the lookup of his vehicle,
 * and accepting picks up that same promise from a ref, so acknowledge has to run first for a
 * vehicle to be sent. The result is the popup's own fields together with what the view needs to
 * draw the ride.
 */
import { useRef } from 'react'
import type { Id } from '#/base/ids'
import { A_MOMENT, within } from '#/base/within'
import { STATUS_ACCEPTED, STATUS_REJECTED } from '#/config/codes/Constants'
import type { Numeric } from '#/config/codes/TripPricing'
import { keepAsker } from '#/core/navigation/asker'
import type { TaxiRequest, TripRecord } from '#/core/records/taxi'
import { store } from '#/core/store/store'
import type { JobService } from '#/jobs/OnTrip/JobService'
import type { Refusal, RequestedJob } from '#/jobs/RequestPopup/createRequestControl'
import { isDisplayed } from '#/jobs/RequestPopup/isDisplayed'
import type { PopupRoute } from '#/jobs/RequestPopup/popupRoute'
import { usePickupDistance } from '#/jobs/RequestPopup/usePickupDistance'
import { useRequestPopup } from '#/jobs/RequestPopup/useRequestPopup'
import { useVehicleType } from '#/jobs/vehicleTypeNames'
import { DriverProfileApi } from '#/net/clients/DriverProfileApi'
import type { JobStep } from '#/net/clients/jobRows'
import type { tripApi } from '#/net/clients/tripApi'
import { isForLater } from '#/rules/isForLater'
import { toTripRecord } from './toTripRecord'

type AnswerFields = Pick<JobStep, 'auto_reject'> & { is_schedule?: Numeric | boolean; operator_id?: Id }

/** What a service that carries riders says about its request. */
type RequestedRide = Pick<RequestedJob, 'isForLater' | 'cancellations' | 'showCancellation'> & {
  service: Pick<JobService<TripRecord>, 'type'>
  api: Pick<typeof tripApi, 'sendACK' | 'updateTripStatus'>
  /** The company's setting that tells whether the vehicle type shows. */
  vehicleFlag: Parameters<typeof isDisplayed>[0]
  /** Whether the map shows the road to the pickup. */
  withPath?: boolean
  /** What is sent with each answer in addition to the status and the ids. It may depend on the driver's operator. */
  answers: (operator: Id | undefined) => Record<'accepted' | Refusal, AnswerFields>
}

/** Asks the driver whether he takes a ride, and opens the screen that follows. */
export function useRideRequest(
  screen: PopupRoute,
  body: TaxiRequest,
  { service, api, vehicleFlag, withPath = false, answers, ...request }: RequestedRide,
) {
  const { trip = {}, user_id } = body
  const { trip_id = '' } = trip
  const { user, company_config } = store.getState().session
  // An empty id in the request falls back to the signed-in user. It can still be undefined, so
  // acknowledge checks it before sending.
  const driver_id = body.driver_id || user?.id
  const common = { _path: trip_id, driver_id, user_id }

  const showVehicle = isDisplayed(vehicleFlag)
  // A hook has to run on every render, so a hidden type is expressed by passing undefined, not by
  // skipping the call.
  const vehicleType = useVehicleType(showVehicle ? trip.vehicle_type_id : undefined)

  // A ref, because storing the promise must not cause another render. It holds undefined until
  // acknowledge has run.
  const vehicle = useRef<Promise<Id | undefined>>(undefined)

  const popup = useRequestPopup(screen, {
    ...request,
    jobId: trip_id,
    number: trip.trip_number,
    tripType: service.type,
    timeOut: body.request_time_out,
    isAssigned: Number(trip.status) === STATUS_ACCEPTED,
    reportsTimerZero: true,
    // The resolved driver_id is laid over the body's, which may be missing.
    record: () => toTripRecord({ ...body, driver_id }, service.type, vehicleType),
    acknowledge() {
      // A failed lookup turns into undefined, so it cannot make accept fail later, nor go
      // unhandled if the driver refuses.
      vehicle.current = DriverProfileApi.getAssignedVehicleId().catch(() => undefined)
      if (driver_id) api.sendACK({ driver_id, trip_id })
    },
    async accept(onAccepted, onFailure) {
      // Both are awaited side by side, so the delays do not add up.
      const [vehicle_id, operator] = await keepAsker(
        Promise.all([within(A_MOMENT, vehicle.current), DriverProfileApi.getOperatorId()]),
      )
      // These fields are spread last, so they win over the common ones. An unknown vehicle_id is
      // left out of the call altogether.
      const { accepted } = answers(operator)
      api.updateTripStatus(
        { ...common, trip_status: STATUS_ACCEPTED, ...(vehicle_id && { vehicle_id }), ...accepted },
        onAccepted,
        onFailure,
      )
    },
    // The kind of refusal picks its fields from answers. The operator comes from the session here,
    // so a refusal goes out without waiting for a lookup.
    reject: (how, ...ends) =>
      api.updateTripStatus(
        { ...common, trip_status: STATUS_REJECTED, ...answers(user?.operator_id)[how] },
        ...ends,
      ),
  })

  return {
    ...popup,
    booking: isForLater(trip) ? { id: trip_id, type: service.type } : undefined,
    ...usePickupDistance(trip.locations?.pickup_location, { withPath, forceRealtime: true }),
    trip,
    showVehicle,
    showDestination: isDisplayed(company_config?.request_config.display_destination_address),
    showPrice: isDisplayed(company_config?.request_config.display_estimated_amount),
    vehicleType,
  }
}

export type RideRequest = ReturnType<typeof useRideRequest>
