/*
 * Starts the application: error handling and background services are set up first, then the root
 * component is mounted in the page's "root" element.
 */
import { AppRegistry } from 'react-native'
import { RunSettings } from '#/base/BuildSettings'
import { handleSessionEnd } from '#/config/resources/sessionEnd'
import { setupPushNotification } from '#/live/notifications/PushNotificationHandler'
import { startCrashReports } from '#/platform/crashReports'
import { followScriptErrors } from '#/platform/scriptErrors'
import { AppRoot } from './AppRoot'
import { handleError } from './handleError'

// While developing, the browser's own tools show an error better.
if (import.meta.env.PROD) {
  // Set before the steps below, so that an error thrown by them can reach `handleError` too.
  followScriptErrors((error, isFatal) => {
    console.error(error)
    handleError(error, isFatal)
  })
}
startCrashReports(RunSettings.CRASH_REPORT_URL)
handleSessionEnd()
setupPushNotification()
// The key must match the one run below.
AppRegistry.registerComponent('driver', () => AppRoot)
AppRegistry.runApplication('driver', { rootTag: document.getElementById('root') })
