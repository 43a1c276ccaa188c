import { Alert } from 'react-native'
import { errorText } from '#/net/reports/reportFields'
import { Slack } from '#/net/reports/Slack'
import { restartApp } from '#/platform/application'
import { setCovered } from '#/platform/cover'

/** What happens to an error that no part of the application caught. */
export function handleError(error: unknown, isFatal = false): void {
  const text = errorText(error)
  Slack.post({ error: text, isFatal })
  if (!isFatal) return
  // Nothing goes on any more, not even a request that hides what lies over the screens.
  setCovered(false)
  Alert.alert(
    'Unexpected error occurred',
    `Error: Fatal: ${text}\n\nWe will need to restart the app.`,
    [{ text: 'Close', onPress: () => restartApp() }],
    { cancelable: false },
  )
}
