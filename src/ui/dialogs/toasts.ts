import { getErrorForCode } from '#/config/codes/Constants'
import { Colors } from '#/config/look/Colors'
import { FlashMessage } from './FlashMessage'
import { Snackbar } from './Snackbar'

type Message = string | number | null | undefined

/** Shows a short message at the bottom of the screen. An empty one is ignored. */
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

/**
 * Tells the driver why a request failed: with the application's text for the error code, or else with the server's. It
 * can be passed directly as the callback for errors.
 */
export const showFailureToast = (message: Message, errorCode?: number): void =>
  showErrorToast(getErrorForCode(errorCode) ?? message)

/** Shows a banner about something that has happened, for example that a job was cancelled. */
export function showFlashMessage(message: string): void {
  FlashMessage.show({ message })
}
