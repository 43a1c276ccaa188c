import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { showFailureToast } from '#/ui/dialogs/toasts'

/** Frees the screen after a failed request and tells the driver why. It may stand as a failure callback. */
export function showFailure(message: string, errorCode?: number): void {
  ProgressDialog.hide()
  showFailureToast(message, errorCode)
}
