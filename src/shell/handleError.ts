import { Alert } from 'react-native'
import { errorText } from '#/net/reports/reportFields'
import { Slack } from '#/net/reports/Slack'
import { restartApp } from '#/platform/application'
import { setCovered } from '#/platform/cover'

/**
 * Reports an error that no part of the application has caught. After a fatal one the driver must restart the
 * application.
 */
export function handleError(error: unknown, isFatal = false): void {
  const text = errorText(error)
  Slack.post({ error: text, isFatal })
  if (!isFatal) return
  // Nothing works any more, so the alert must show even if a request covers the screens.
  setCovered(false)
  Alert.alert(
    'Unexpected error occurred',
    `Error: Fatal: ${text}\n\nWe will need to restart the app.`,
    [{ text: 'Close', onPress: () => restartApp() }],
    { cancelable: false },
  )
}
