import { AppState } from 'react-native'
import { BuildSettings, RunSettings } from '#/base/BuildSettings'
import { TRIP_TYPE_FOOD_DELIVERY } from '#/config/codes/Constants'
import type { CompanyConfig } from '#/config/company/CompanyConfig'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { listenToAll } from '#/core/EventBus'
import { settleClock } from '#/core/store/jobClock'
import { setSessionField, store } from '#/core/store/store'
import { ConfigurationService } from '#/net/clients/ConfigurationService'
import { companyId } from '#/net/clients/fields'
import { getDeviceInfo } from '#/net/getDeviceInfo'
import { askOnReturn, followNeeds, lookAtNeeds, type Need, type NeedName } from '#/net/needs'
import { appFlyerAnalytics, firebaseAnalytics } from '#/net/reports/analytics'
import { answerOf } from '#/net/request/answerOf'
import { clockDoubt } from '#/platform/phoneClock'
import { untilLoaded } from '#/platform/untilLoaded'
import { isBoundToArea } from '#/rules/foodAreas'
import { checkForForceUpdate } from './SplashScreen/checkForForceUpdate'

const session = () => store.getState().session

/** Loaded on demand, because only a driver who is signed in needs them. */
const driverNeeds = () => untilLoaded(() => import('./driverNeeds'))

/** Identifies the driver's session. With a new token it is another session. */
function driver(): string | undefined {
  const { is_logged_in, user, token } = session()
  return is_logged_in && user?.id ? `${user.id} ${token}` : undefined
}

/** How often the live link has connected. After each time the broker must be told again what the driver listens to. */
let links = 0

function startAnalytics({ analytics_config }: CompanyConfig): void {
  if (analytics_config.google_analytics_enabled) firebaseAnalytics.initFirebaseAnalytics()
  const hasKey = !!EditionConfig.extraData?.appFlyerData.dev_key
  if (analytics_config.appflyer_enabled && hasKey) appFlyerAnalytics.initAppFlyerAnalytics()
}

/** All that the application fetches for a session. Until an answer comes, the data of an earlier start is used. */
const sessionNeeds: Record<NeedName, Need> = {
  clock: {
    goesFirst: true,
    whom: clockDoubt.since,
    async ask() {
      await settleClock()
      if (clockDoubt.since() !== undefined) throw new Error('The server has not told the time')
    },
  },

  device: {
    goesFirst: true,
    // The phone's data contains its public address. Without the service that tells it, nothing is asked.
    whom: () => RunSettings.IP_ECHO_URL || undefined,
    ask: async () => store.dispatch(setSessionField('deviceInfo', await getDeviceInfo())),
  },

  regions: {
    whom: () => BuildSettings.COMPANY_ID,
    ask: () =>
      answerOf<void>((onSuccess, onError) => ConfigurationService.getRegion(undefined, onError, onSuccess)),
  },

  settings: {
    whom: () => session().company?.company_uuid || EditionConfig.uuid,
    async ask(isAwaited) {
      const config = await answerOf(ConfigurationService.loadSerivceConfiguration)
      if (!isAwaited()) return
      store.dispatch(setSessionField('company_config', config))
      checkForForceUpdate(config)
      startAnalytics(config)
    },
  },

  currency: {
    whom: companyId,
    forget: () => store.dispatch(setSessionField('secondary_company_currency', undefined)),
    ask: () => answerOf<void>(ConfigurationService.getCompanyCurrency),
  },

  operator: {
    whom: driver,
    ask: async () => (await driverNeeds()).askOperator(),
  },

  vehicle: {
    whom: driver,
    ask: async () => (await driverNeeds()).askVehicle(),
  },

  pushToken: {
    whom: () => (driver() && session().fcmToken ? `${driver()} ${session().fcmToken}` : undefined),
    ask: async () => (await driverNeeds()).tellPushToken(),
  },

  foodAreas: {
    whom() {
      const { isOnline, HomeArray } = session()
      const isCourier = HomeArray.some(({ service_type_id }) => service_type_id === TRIP_TYPE_FOOD_DELIVERY)
      return links > 0 && isOnline && isCourier && isBoundToArea() ? `${driver()} ${links}` : undefined
    },
    ask: async () => (await driverNeeds()).followFoodAreas(),
  },
}

/** Starts to fetch what the session needs. Returns the function that ends this. */
export function followSessionNeeds(): () => void {
  const stopListening = listenToAll('sessionNeeds', {
    MqttConnect() {
      links++
      lookAtNeeds()
    },
  })
  const appState = AppState.addEventListener('change', state => state === 'active' && askOnReturn())
  const stopAsking = followNeeds(sessionNeeds)
  return () => {
    stopAsking()
    appState.remove()
    stopListening()
  }
}
