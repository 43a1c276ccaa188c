/*
 * Starts the attribution service and passes events on to it. `initAppFlyerAnalytics` must have got
 * a non-empty answer first; until then `logEvent` drops what it is given and keeps nothing for
 * later.
 */
import { RunSettings } from '#/base/BuildSettings'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { device } from '#/platform/device'
import { measure } from './measure'
import { RemoteLogger } from './RemoteLogger'

const event_name = 'AppsFlyerInit'

let started = false

/** The attribution of installs: silent until started, then for the rest of the run. */
export const appFlyerAnalytics = {
  async initAppFlyerAnalytics(): Promise<void> {
    const { dev_key, ios_app_id } = EditionConfig.extraData?.appFlyerData ?? {}
    // Spreading `false` adds nothing, so `appId` exists only on iOS.
    const options = { isDebug: false, ...(device.isIOS && { appId: ios_app_id }) }
    // Logs the options without the developer key, which is added only to the request itself.
    RemoteLogger.i('initAppFlyerAnalytics method executed', { event_name, ...options })
    try {
      const result = await measure(RunSettings.ATTRIBUTION_URL, { devKey: dev_key, ...options })
      RemoteLogger.i('Apps Flyer Init on success', { event_name, result })
      // An empty answer confirms nothing, so events stay off.
      if (result) started = true
    } catch (error) {
      // The failure ends here: callers are not told, and may start again.
      RemoteLogger.e('Apps Flyer Init on error', { event_name, error: String(error) })
    }
  },

  logScreenTracking(screenName: string): void {
    appFlyerAnalytics.logEvent('ScreenView', { screen_name: screenName, screen_class: screenName })
  },

  logEvent(name: string, values: object): void {
    // A report that gets lost is not missed.
    if (started) measure(RunSettings.ATTRIBUTION_URL, { name, values }).catch(() => undefined)
  },
}
