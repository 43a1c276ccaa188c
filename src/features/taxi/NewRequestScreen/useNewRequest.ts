import type { StackScreenProps } from '@react-navigation/stack'
import { useState } from 'react'
import { NavigationService } from '#/app/core/navigation/NavigationService'
import type { RouteParams } from '#/app/core/navigation/RouteParams'
import type { TripRecord } from '#/app/core/records/taxi'
import { store } from '#/app/core/store/store'
import { isSameId } from '#/base/ids'
import { STATUS_ACCEPTED, STATUS_REJECTED, TRIP_TYPE_NORMAL } from '#/config/codes/Constants'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { isOnTrip } from '#/config/utils/isOnTrip'
import { isDisplayed } from '#/features/jobs/RequestPopup/isDisplayed'
import { usePickupDistance } from '#/features/jobs/RequestPopup/usePickupDistance'
import { type Refusal, useRequestPopup } from '#/features/jobs/RequestPopup/useRequestPopup'
import { toTripRecord } from '#/features/jobs/Ride/toTripRecord'
import { useVehicleType } from '#/features/jobs/vehicleTypeNames'
import { NotificationIds } from '#/live/notifications/NotificationIds'
import { DriverProfileApi } from '#/net/clients/DriverProfileApi'
import { tripApi } from '#/net/clients/tripApi'
import { Strings } from '#/strings/Strings'
import { useRider } from './useRider'

export type NewRequestProps = StackScreenProps<RouteParams, 'NewRequestScreen'>

/** Asks the driver whether he takes a taxi trip, and leads him on from there. */
export function useNewRequest(screen: NewRequestProps) {
  const { body } = screen.route.params
  const { trip = {}, user_id } = body
  const { trip_id = '', is_schedule } = trip
  const [{ user, company_config }] = useState(() => store.getState().session)
  const driver_id = body.driver_id || user?.id

  const { display_req_vehicle_type, display_destination_address, display_estimated_amount } =
    company_config?.request_config ?? {}
  const showVehicle = isDisplayed(display_req_vehicle_type)
  const vehicleType = useVehicleType(showVehicle ? trip.vehicle_type_id : undefined)

  const common = { _path: trip_id, driver_id, user_id }
  const operator = user?.operator_id ? { operator_id: user.operator_id } : {}

  const popup = useRequestPopup(screen, {
    jobId: trip_id,
    tripType: TRIP_TYPE_NORMAL,
    timeOut: body.request_time_out,
    isAssigned: Number(trip.status) === STATUS_ACCEPTED,
    isListed: Number(is_schedule) === 1,
    cancellations: { onUserCancel: Strings.user_cancelled_trip, onAdminCancel: Strings.admin_cancelled_trip },
    cancelledId: (event: Pick<TripRecord, 'trip_id'>) => event.trip_id,
    notificationId: NotificationIds.request,
    record: () => toTripRecord({ ...body, driver_id }, TRIP_TYPE_NORMAL, vehicleType),
    goToList(close) {
      if (isOnTrip() || store.getState().trip.jobEnd) close()
      else NavigationService.reset('ScheduleMain', { page: 1 })
    },
    acknowledge() {
      if (driver_id) tripApi.sendACK({ driver_id, trip_id })
    },
    async accept(onAccepted, onFailure) {
      const vehicle_id = await DriverProfileApi.getAssignedVehicleId()
      tripApi.updateTripStatus(
        {
          ...common,
          trip_status: STATUS_ACCEPTED,
          is_schedule,
          ...(vehicle_id && { vehicle_id }),
          ...operator,
        },
        onAccepted,
        onFailure,
      )
    },
    readIsHis(onAnswer, onFailure) {
      const isHis = ({ trip_status, driver_id: taker }: TripRecord) =>
        Number(trip_status) === STATUS_ACCEPTED && isSameId(taker, driver_id)
      tripApi.getTripDetails(trip_id, reply => onAnswer(isHis(reply.trip)), onFailure)
    },
    reject(how, onEnd) {
      const reasons = {
        refused: { is_schedule },
        late: { auto_reject: 'Y' },
        closed: { auto_reject: 'K', is_schedule },
      } as const satisfies Record<Refusal, object>
      tripApi.updateTripStatus(
        { ...common, trip_status: STATUS_REJECTED, ...reasons[how], ...operator },
        onEnd,
        onEnd,
        how === 'refused',
      )
    },
  })

  return {
    ...popup,
    ...usePickupDistance(trip.locations?.pickup_location, { withPath: EditionConfig.showPathOnNewRequest }),
    ...useRider(user_id),
    trip,
    showVehicle,
    showDestination: isDisplayed(display_destination_address),
    showPrice: isDisplayed(display_estimated_amount),
    vehicleType,
    onReject: EditionConfig.requestRejectConfirmation ? popup.askConfirmationForReject : popup.rejectRequest,
  }
}
