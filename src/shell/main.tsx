import '#/platform/standIns'

import { Alert, AppRegistry, LogBox } from 'react-native'
import { handleSessionEnd } from '#/actions/sessionEnd'
import { RunSettings } from '#/base/BuildSettings'
import { restoreForm } from '#/core/store/keptForm'
import { pStore } from '#/core/store/store'
import { setupPushNotification } from '#/live/notifications/PushNotificationHandler'
import { receivePushMessage } from '#/live/notifications/receivePushMessage'
import { exitApp } from '#/platform/application'
import { startCrashReports } from '#/platform/crashReports'
import { claimWork } from '#/platform/pageLock'
import { setReloadRule } from '#/platform/reload'
import { followScriptErrors } from '#/platform/scriptErrors'
import { askToKeepData } from '#/platform/siteNotes'
import { Strings } from '#/strings/Strings'
import { AppRoot } from './AppRoot'
import { handleError } from './handleError'
import { OpenElsewhere } from './OpenElsewhere'
import { isReloadHarmless } from './reloadRule'

// While developing, the browser's own tools show an error better.
if (import.meta.env.PROD) {
  followScriptErrors((error, isFatal) => {
    console.error(error)
    handleError(error, isFatal)
  })
}
// The navigator warns of these only while developing. Both are intended: the drawer has the same name as its first
// home, and a screen that asks the driver for something gets a function that takes the answer.
if (import.meta.env.DEV)
  LogBox.ignoreLogs(['Found screens with the same name nested', 'Non-serializable values were found'])
startCrashReports(RunSettings.CRASH_REPORT_URL)

function start(): void {
  setReloadRule(isReloadHarmless)
  askToKeepData()
  handleSessionEnd()
  // A push message that has waited for this start needs the stored session.
  pStore.restored.then(() => setupPushNotification(receivePushMessage))
  pStore.onFailure(() => Alert.alert(Strings.nothing_kept_title, Strings.nothing_kept_msg))
  AppRegistry.registerComponent('driver', () => AppRoot)
  AppRegistry.runApplication('driver', { rootTag: document.getElementById('root') })
}

/** Ends all that runs in this page, and shows the driver that the application is open elsewhere. */
function standAside(): void {
  exitApp()
  const rootTag = Object.assign(document.createElement('div'), { id: 'root' })
  document.body.replaceChildren(rootTag)
  AppRegistry.registerComponent('elsewhere', () => OpenElsewhere)
  AppRegistry.runApplication('elsewhere', { rootTag })
}

claimWork({ save: pStore.flush, onSidelined: standAside }).then(async isGranted => {
  if (isGranted) await restoreForm().finally(start)
})
