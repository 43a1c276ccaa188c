import { RunSettings } from '#/base/BuildSettings'
import { measure } from './measure'
import { RemoteLogger } from './RemoteLogger'

let started = false

/** A report that gets lost is not missed. */
const send = (record: object) => measure(RunSettings.ANALYTICS_URL, record).catch(() => undefined)

/** The application's analytics: silent until started, then for the rest of the run. */
export const firebaseAnalytics = {
  async initFirebaseAnalytics(): Promise<void> {
    RemoteLogger.i('initFirebaseAnalytics method executed', { event_name: 'FirebaseAnalyticsInit' })
    try {
      await measure(RunSettings.ANALYTICS_URL, { collection_enabled: true })
      started = true
    } catch (error) {
      console.warn('Analytics did not start', error)
    }
  },

  logScreenTracking(screenName: string): void {
    if (started) send({ name: 'screen_view', params: { screen_name: screenName, screen_class: screenName } })
  },

  logEvent(name: string, params: object): void {
    if (started) send({ name, params })
  },
}
