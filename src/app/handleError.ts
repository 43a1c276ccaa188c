import { Alert } from 'react-native'
import { Slack } from '#/net/Slack'
import { restartApp } from '#/platform/application'

/** An error object's fields do not serialise: "{}" would hide its name and message. */
function errorText(error: unknown): string {
  if (typeof error === 'string') return error
  let text: string | undefined
  try {
    text = JSON.stringify(error)
  } catch {
    // A record that holds itself has no JSON form.
  }
  return text === undefined || text === '{}' ? String(error) : text
}

/** What happens to an error that no part of the application caught. */
export function handleError(error: unknown, isFatal = false): void {
  const text = errorText(error)
  Slack.post({ error: text, isFatal })
  if (!isFatal) return
  Alert.alert(
    'Unexpected error occurred',
    `Error: Fatal: ${text}\n\nWe will need to restart the app.`,
    [{ text: 'Close', onPress: () => restartApp() }],
    { cancelable: false },
  )
}
