/*
 * Puts a rental request before the driver, using the ride request logic shared with other
 * services. This code supplies only what is particular to rentals: the service and its calls, the
 * texts for a cancellation, the fields sent with each answer, and a title that depends on whether
 * the rental is for later.
 */
import type { StackScreenProps } from '@react-navigation/stack'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { store } from '#/core/store/store'
import { rentalService } from '#/features/rental/rentalService'
import { RideRequestView } from '#/jobs/Ride/RideRequestView'
import { useRideRequest } from '#/jobs/Ride/useRideRequest'
import { rentalTripApi } from '#/net/clients/rentalTripApi'
import { isForLater as isBooked } from '#/rules/isForLater'
import { Strings } from '#/strings/Strings'
import { showToast } from '#/ui/dialogs/toasts'

/** The request for a rental, which the driver accepts or refuses. */
export function RentalNewRequest(screen: StackScreenProps<RouteParams, 'RentalNewRequest'>) {
  const { body } = screen.route.params
  const { company_config } = store.getState().session
  // A request may come without a trip, so an empty object stands in for it.
  const isForLater = isBooked(body.trip ?? {})

  const request = useRideRequest(screen, body, {
    service: rentalService,
    api: rentalTripApi,
    vehicleFlag: company_config?.rental_config.display_req_vehicle_type,
    isForLater,
    cancellations: {
      RTonUserCancel: Strings.customer_cancelled_trip,
      RTonAdminCancel: Strings.admin_cancelled_trip,
    },
    showCancellation: showToast,
    // `auto_reject` tells the three ways of not accepting apart. An acceptance for a later rental
    // sends `is_schedule` 1, an immediate one 0.
    answers: operator => ({
      accepted: { is_schedule: Number(isForLater), operator_id: operator || '' },
      refused: { auto_reject: 'N' },
      late: { auto_reject: 'Y' },
      closed: { auto_reject: 'K' },
    }),
  })

  // `onReject` follows the spread, so a refusal asks for confirmation first.
  return (
    <RideRequestView
      title={isForLater ? Strings.NewRentalRequsetScheduleHeaderTitle : Strings.NewRentalRequsetHeaderTitle}
      request={{ ...request, onReject: request.askConfirmationForReject }}
    />
  )
}
