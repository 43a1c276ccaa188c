import type { StackScreenProps } from '@react-navigation/stack'
import { EditionConfig } from '#/config/edition/EditionConfig'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { store } from '#/core/store/store'
import { taxiService } from '#/features/taxi/OnTrip/taxiService'
import { useRideRequest } from '#/jobs/Ride/useRideRequest'
import { tripApi } from '#/net/clients/tripApi'
import { isForLater } from '#/rules/isForLater'
import { Strings } from '#/strings/Strings'
import { useRider } from './useRider'

export type NewRequestProps = StackScreenProps<RouteParams, 'NewRequestScreen'>

/** Asks the driver whether he takes a taxi trip, and opens the screen that follows. */
export function useNewRequest(screen: NewRequestProps) {
  const { body } = screen.route.params
  const { is_schedule } = body.trip ?? {}
  const { company_config } = store.getState().session

  const request = useRideRequest(screen, body, {
    service: taxiService,
    api: tripApi,
    vehicleFlag: company_config?.request_config.display_req_vehicle_type,
    withPath: EditionConfig.showPathOnNewRequest,
    isForLater: isForLater({ is_schedule }),
    cancellations: { onUserCancel: Strings.user_cancelled_trip, onAdminCancel: Strings.admin_cancelled_trip },
    answers(operator_id) {
      const operator = operator_id ? { operator_id } : {}
      return {
        accepted: { is_schedule, ...operator },
        refused: { is_schedule, ...operator },
        late: { auto_reject: 'Y', ...operator },
        closed: { auto_reject: 'K', is_schedule, ...operator },
      }
    },
  })

  return {
    ...request,
    ...useRider(body.user_id),
    onReject: EditionConfig.requestRejectConfirmation
      ? request.askConfirmationForReject
      : request.rejectRequest,
  }
}
