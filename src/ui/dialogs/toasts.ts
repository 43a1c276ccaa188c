import { getErrorForCode } from '#/config/codes/Constants'
import { Colors } from '#/config/look/Colors'
import { FlashMessage } from './FlashMessage'
import { Snackbar } from './Snackbar'

type Message = string | number | null | undefined

/** Shows a short message at the foot of the screen; nothing for an empty one. */
export function showToast(
  message: Message,
  duration: number | 'long' = 'long',
  type: 'success' | 'warning' | 'danger' = 'success',
): void {
  if (!message) return
  Snackbar.show({
    text: String(message),
    duration,
    backgroundColor: type === 'danger' ? Colors.RedColor700 : Colors.PrimaryColor700,
    textColor: Colors.Defaultwhite,
  })
}

export const showWarningToast = (message: Message, duration = 4000): void =>
  showToast(message, duration, 'warning')

export const showErrorToast = (message: Message, duration = 4000): void =>
  showToast(message, duration, 'danger')

/** Says why a request failed: in our own words for its code, else in the server's. It may stand as a failure callback. */
export const showFailureToast = (message: Message, errorCode?: number): void =>
  showErrorToast(getErrorForCode(errorCode) ?? message)

/** Tells of what has happened by a banner, as that a job was cancelled. */
export function showFlashMessage(message: string): void {
  FlashMessage.show({ message })
}
