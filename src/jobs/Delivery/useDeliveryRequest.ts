import { useState } from 'react'
import type { Id } from '#/base/ids'
import { STATUS_ACCEPTED, STATUS_REJECTED } from '#/config/codes/Constants'
import { EventBus } from '#/core/EventBus'
import type { DeliveryRequest, OfferedDelivery } from '#/core/records/delivery'
import { store } from '#/core/store/store'
import type { JobService, RunningJob } from '#/jobs/OnTrip/JobService'
import type { Refusal, RequestedJob } from '#/jobs/RequestPopup/createRequestControl'
import { isDisplayed } from '#/jobs/RequestPopup/isDisplayed'
import type { PopupRoute } from '#/jobs/RequestPopup/popupRoute'
import { usePickupDistance } from '#/jobs/RequestPopup/usePickupDistance'
import { useRequestPopup } from '#/jobs/RequestPopup/useRequestPopup'
import { type AskVehicleType, useVehicleType } from '#/jobs/vehicleTypeNames'
import { leadToList } from '#/live/inHand/ownLists'
import { isForLater } from '#/rules/isForLater'
import { Strings } from '#/strings/Strings'

type Own = Pick<RequestedJob, 'jobId' | 'number' | 'isForLater' | 'refusesCancelled'> & {
  body: DeliveryRequest
  offered: OfferedDelivery
  /** The part of the company's configuration that says whether the vehicle type is shown. */
  config: 'parcel_config' | 'cargo_config'
  /** Asks for the name of the vehicle type, if the service has a call of its own for that. */
  askVehicleType?: AskVehicleType
  acknowledge(driverId: Id): void
  /** The event that tells the service's list that it has a new job. */
  joinedList: 'AcceptedParcelOrder' | 'AcceptedCargoOrder'
}

const REASONS = {
  refused: {},
  late: { auto_reject: 'Y' },
  closed: { auto_reject: 'K' },
} as const satisfies Record<Refusal, object>

/** Asks the driver whether he takes a delivery, and opens the screen that follows. */
export function useDeliveryRequest<Job extends RunningJob>(
  screen: PopupRoute,
  service: JobService<Job>,
  { body, offered, config, askVehicleType, acknowledge, joinedList, ...request }: Own,
) {
  const [{ user, company_config }] = useState(() => store.getState().session)
  const { jobId } = request
  const driver_id = body.driver_id || user?.id

  const showVehicle = isDisplayed(company_config?.[config].display_req_vehicle_type)
  const vehicleType = useVehicleType(showVehicle ? offered.vehicle_type_id : undefined, askVehicleType)

  const answer = (status: number, reason = {}) => ({
    job: { id: jobId } as Job,
    status,
    fields: { _path: jobId, driver_id, user_id: body.user_id, ...reason },
  })

  const isAssigned = Number(offered.status) === STATUS_ACCEPTED
  const popup = useRequestPopup(screen, {
    ...request,
    tripType: service.type,
    timeOut: body.request_time_out,
    isAssigned,
    mayGiveBack: true,
    reportsTimerZero: true,
    cancellations: Object.fromEntries(
      Object.entries(service.cancelEvents).map(([event, text]) => [event, Strings[text]]),
    ),
    showCancellation: service.announce,
    acknowledge() {
      if (driver_id) acknowledge(driver_id)
    },
    openBookings() {
      EventBus.post(joinedList, {})
      // If the job was the driver's already, he has only taken note of it, and no list opens.
      if (!isAssigned) leadToList(service.type)
    },
    accept: (...answers) => service.step(answer(STATUS_ACCEPTED), ...answers),
    reject: (how, ...ends) => service.step(answer(STATUS_REJECTED, REASONS[how]), ...ends),
  })

  return {
    ...popup,
    booking: isForLater(offered) ? { id: jobId, type: service.type } : undefined,
    ...usePickupDistance(offered.locations?.pickup_location),
    offered,
    vehicleType: showVehicle ? vehicleType : undefined,
    showDestination: isDisplayed(company_config?.request_config.display_destination_address),
    showPrice: isDisplayed(company_config?.request_config.display_estimated_amount),
    onReject: popup.askConfirmationForReject,
  }
}
