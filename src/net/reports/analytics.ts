import { RunSettings } from '#/base/BuildSettings'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { device } from '#/platform/device'
import { askService } from '#/platform/http'
import { RemoteLogger } from './RemoteLogger'

/** Sends one record to a measurement service and returns its answer. */
async function measure(address: string | undefined, record: object): Promise<string> {
  if (!address) throw new Error('The build names no address for this measurement service')
  const reply = await askService(address, record)
  if (!reply.isOk) throw new Error(`The measurement service answered ${reply.status}`)
  return reply.text
}

let isAnalyticsStarted = false

/** It does no harm if a report is lost. */
const send = (record: object) => measure(RunSettings.ANALYTICS_URL, record).catch(() => undefined)

/** The application's analytics: silent until started, then for the rest of the run. */
export const firebaseAnalytics = {
  async initFirebaseAnalytics(): Promise<void> {
    RemoteLogger.i('initFirebaseAnalytics method executed', { event_name: 'FirebaseAnalyticsInit' })
    try {
      await measure(RunSettings.ANALYTICS_URL, { collection_enabled: true })
      isAnalyticsStarted = true
    } catch (error) {
      console.warn('Analytics did not start', error)
    }
  },

  logScreenTracking(screenName: string): void {
    if (isAnalyticsStarted)
      send({ name: 'screen_view', params: { screen_name: screenName, screen_class: screenName } })
  },

  logEvent(name: string, params: object): void {
    if (isAnalyticsStarted) send({ name, params })
  },
}

const event_name = 'AppsFlyerInit'

let isAttributionStarted = false

/** The attribution of installs: silent until started, then for the rest of the run. */
export const appFlyerAnalytics = {
  async initAppFlyerAnalytics(): Promise<void> {
    const { dev_key, ios_app_id } = EditionConfig.extraData?.appFlyerData ?? {}
    const options = { isDebug: false, ...(device.isIOS && { appId: ios_app_id }) }
    RemoteLogger.i('initAppFlyerAnalytics method executed', { event_name, ...options })
    try {
      const result = await measure(RunSettings.ATTRIBUTION_URL, { devKey: dev_key, ...options })
      RemoteLogger.i('Apps Flyer Init on success', { event_name, result })
      if (result) isAttributionStarted = true
    } catch (error) {
      RemoteLogger.e('Apps Flyer Init on error', { event_name, error: String(error) })
    }
  },

  logScreenTracking(screenName: string): void {
    appFlyerAnalytics.logEvent('ScreenView', { screen_name: screenName, screen_class: screenName })
  },

  logEvent(name: string, values: object): void {
    // It does no harm if a report is lost.
    if (isAttributionStarted) measure(RunSettings.ATTRIBUTION_URL, { name, values }).catch(() => undefined)
  },
}
