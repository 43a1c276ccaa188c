import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { showFailureToast } from '#/ui/dialogs/toasts'

/** Number and password, or number and code, do not belong together. */
export const INVALID_CREDENTIALS = 1004

/** Nobody has this number. */
export const NO_SUCH_USER = 1001

/** Frees the screen after a failed request and tells the driver why. It may stand as a failure callback. */
export function showFailure(message: string, errorCode?: number): void {
  ProgressDialog.hide()
  showFailureToast(message, errorCode)
}
