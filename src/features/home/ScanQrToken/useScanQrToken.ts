import { useRef, useState } from 'react'
import { isId } from '#/base/ids'
import { keepAsker } from '#/core/navigation/asker'
import { store } from '#/core/store/store'
import {
  giveUp,
  noteStart,
  openStreetTrip,
  openTripIfStarted,
} from '#/features/home/streetPickup/startStreetPickup'
import { DriverHomeApi } from '#/net/clients/DriverHomeApi'
import { DriverProfileApi } from '#/net/clients/DriverProfileApi'
import { isBusy } from '#/rules/isOnTrip'
import { Strings } from '#/strings/Strings'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { showErrorToast, showFailureToast } from '#/ui/dialogs/toasts'

const NO_SUCH_TOKEN = 4001

async function book(token: string): Promise<void> {
  ProgressDialog.show()
  const vehicle_id = await keepAsker(DriverProfileApi.getAssignedVehicleId().catch(() => null))
  if (vehicle_id === null) return giveUp(Strings.something_went_wrong)
  const operator_id = await keepAsker(DriverProfileApi.getOperatorId())
  // The driver has accepted another job meanwhile.
  if (isBusy()) return ProgressDialog.hide()
  const driver_id = store.getState().session.user?.id
  function onFailed(message: string, errorCode?: number): void {
    ProgressDialog.hide()
    if (errorCode === NO_SUCH_TOKEN) showErrorToast(Strings.Invalid_QR_Token)
    else showFailureToast(message, errorCode)
    openTripIfStarted(errorCode)
  }
  const start = DriverHomeApi.tokenBookingAPI(
    { driver_id, vehicle_id, operator_id, token },
    reply => {
      if (!isId(reply?.trip_id)) return onFailed(Strings.something_went_wrong)
      ProgressDialog.hide()
      openStreetTrip(reply.trip_id)
    },
    onFailed,
  )
  noteStart(start)
}

export function useScanQrToken() {
  const [code, setCode] = useState('')
  /**
   * Set once a QR code with a token was read. It stays in the picture for seconds, but must be sent only once. After
   * that the camera reads no other code either: if the token was refused, the driver types one.
   */
  const qrCodeRead = useRef(false)
  const isComplete = /^\d{4}$/.test(code)

  return {
    code,
    setCode,
    isComplete,

    submit(): void {
      if (isComplete) book(code)
    },

    onRead(text: string): void {
      if (qrCodeRead.current) return
      const token = /^Taxi:#(\d{4})$/.exec(text)?.[1]
      qrCodeRead.current = !!token
      if (token) book(token)
      else showErrorToast(Strings.Invalid_QR_Token)
    },
  }
}
