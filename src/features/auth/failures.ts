import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { showFailureToast } from '#/ui/dialogs/toasts'

/** The password or the code is wrong for this phone number. */
export const INVALID_CREDENTIALS = 1004

/** The platform does not let this driver in. */
export const BARRED = 1005

/** No account has this phone number. */
export const NO_SUCH_USER = 1001

/**
 * Takes the spinner away after a failed request and tells the driver why it failed. Can be passed as a failure
 * callback.
 */
export function showFailure(message: string, errorCode?: number): void {
  ProgressDialog.hide()
  showFailureToast(message, errorCode)
}
