import { getErrorForCode } from '#/config/Constants'
import { Utils } from '#/resources/Utils'
import { ProgressDialog } from '#/ui/ProgressDialog'

/** Frees the screen after a failed request and tells the driver why. It may stand as a failure callback. */
export function showFailure(message: string, errorCode?: number): void {
  ProgressDialog.hide()
  Utils.showErrorToast(getErrorForCode(errorCode) ?? message)
}
