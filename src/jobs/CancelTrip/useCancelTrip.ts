import { useCallback, useEffect, useEffectEvent, useRef, useState } from 'react'
import type { Id } from '#/base/ids'
import { STATUS_PROCESSING, TRIP_TYPE_NORMAL } from '#/config/codes/Constants'
import { handleAndroidBackButton } from '#/core/navigation/AndroidBackButton'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { store } from '#/core/store/store'
import { tripApi } from '#/net/clients/tripApi'
import { Strings } from '#/strings/Strings'
import { showErrorToast } from '#/ui/dialogs/toasts'
import { type Load, useLoaded } from '#/ui/screen/useLoaded'

type Reason = { cancellation_reason_id: Id; cancellation_title: string }

/** The choice of a reason in the driver's own words. */
export const OTHER = 'other'

/** The code that the server expects for the person who cancels, whatever the service. */
const USER_TYPE = '1'

export function useCancelTrip(params: RouteParams['CancelTrip']) {
  const [{ tripStatus, tripType = TRIP_TYPE_NORMAL, showOtherReason, onCancel }] = useState(params ?? {})
  const [choice, setChoice] = useState<Reason | typeof OTHER>()
  const [otherReason, setOtherReason] = useState('')
  const isClosed = useRef(false)

  function close(): void {
    if (isClosed.current) return
    isClosed.current = true
    NavigationService.goBack()
  }

  const closeByBack = useEffectEvent(() => {
    close()
    return true
  })
  useEffect(() => handleAndroidBackButton(closeByBack), [])

  const reasons = useLoaded(
    useCallback<Load<readonly Reason[]>>(
      (onSuccess, onError) =>
        tripApi.getCancellationReasons(
          {
            company_id: store.getState().session.company?.company_id,
            user_type: USER_TYPE,
            service_type: tripType,
            trip_status: tripStatus || STATUS_PROCESSING,
          },
          reply => onSuccess(reply?.reasons_list ?? []),
          onError,
        ),
      [tripType, tripStatus],
    ),
  )

  /** This screen closes first, so that the caller's spinner, toasts and screens appear on the caller's own screen. */
  function cancel(): void {
    if (!choice || !onCancel || isClosed.current) return
    if (choice !== OTHER) {
      close()
      onCancel(choice.cancellation_reason_id)
    } else if (otherReason) {
      close()
      onCancel(otherReason, true)
    } else showErrorToast(Strings.validation_other_reason)
  }

  return {
    tripType,
    reasons,
    showOtherReason,
    choice,
    setChoice,
    otherReason,
    setOtherReason,
    close,
    cancel,
  }
}
