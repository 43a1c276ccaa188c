/*
 * Sets up error handling, crash reports, the end of a session and push messages, and then mounts
 * the application into the page's `root` element. The mount comes last, so these calls have been
 * made before the first screen renders.
 */
import { AppRegistry } from 'react-native'
import { AppRoot } from '#/app/AppRoot'
import { handleError } from '#/app/handleError'
import { RunSettings } from '#/config/BuildSettings'
import { setupPushNotification } from '#/live/PushNotificationHandler'
import { startCrashReports } from '#/platform/crashReports'
import { followScriptErrors } from '#/platform/scriptErrors'
import { handleSessionEnd } from '#/resources/sessionEnd'

// While developing, the browser's own tools show an error better.
if (import.meta.env.PROD) {
  followScriptErrors((error, isFatal) => {
    console.error(error)
    handleError(error, isFatal)
  })
}
startCrashReports(RunSettings.CRASH_REPORT_URL)
handleSessionEnd()
setupPushNotification()
AppRegistry.registerComponent('driver', () => AppRoot)
AppRegistry.runApplication('driver', { rootTag: document.getElementById('root') })
