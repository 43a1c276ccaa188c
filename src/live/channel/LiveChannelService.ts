import { AppState } from 'react-native'
import { RunSettings } from '#/base/BuildSettings'
import { COMMON_USER_TYPE_DRIVER } from '#/config/codes/Constants'
import { EventBus } from '#/core/EventBus'
import { OnlineHoursStore } from '#/core/hours/OnlineHoursStore'
import { store } from '#/core/store/store'
import { rollOverOnlineHours } from '#/live/hours/rollOverOnlineHours'
import { catchUp } from '#/live/inHand/catchUp'
import { handleLocationFix } from '#/live/location/locationPipeline'
import { RequestSoundPlayer } from '#/live/notifications/RequestSoundPlayer'
import { RemoteLogger } from '#/net/reports/RemoteLogger'
import { appConfig, ENV_LOCAL } from '#/net/request/Environment'
import { onExit } from '#/platform/application'
import type { MqttConnectOptions } from '#/platform/Mqtt'
import { serverTime } from '#/platform/phoneClock'
import { attachLiveChannelHandlers } from './attachLiveChannelHandlers'
import { liveState } from './liveState'
import { MqttBridge } from './MqttBridge'
import { screenName } from './screenName'

export { sendLocation } from '#/live/location/sendLocation'
export { sendMessage, sendMessageOverMqtt } from './peerMessages'
/** @public Others may know it as a part of this module, so keep it here. */
export { stopMQTTService } from './stopMQTTService'

const BROKER_PORT = 8883

/** Whether the topics of production are used. Only a platform on a developer's own machine has others. */
const isLive = appConfig.CURRENT_ENV !== ENV_LOCAL
const onPlatform = (topic: string) => (isLive ? topic : `local_${topic}`)

function connectOptions(): MqttConnectOptions {
  const { session, trip } = store.getState()
  const userId = session.user?.id
  const companyId = session.company?.company_id
  const now = Math.floor(serverTime() / 1000)
  return {
    uri: `ssl://${RunSettings.MQTT_HOST}:${BROKER_PORT}`,
    autoReconnect: true,
    client_id: userId ? `${userId}_${companyId}_${now}` : String(now),
    username: RunSettings.MQTT_USERNAME ?? '',
    password: RunSettings.MQTT_PASSWORD ?? '',
    willtopic: onPlatform('disconnect'),
    willMsg: JSON.stringify({ user_id: userId, user_type: COMMON_USER_TYPE_DRIVER, company_id: companyId }),
    willQos: 1,
    keepAlive: 30,
    user_id: userId ?? -1,
    company_id: companyId ?? '1',
    auth: false,
    connectionTimeout: 30,
    service_type: session.HomeArray.map(({ service_type_id }) => service_type_id).join(','),
    user_type: Number(COMMON_USER_TYPE_DRIVER),
    trip_id: trip.trip?.id ?? '-1',
    is_live: isLive,
  }
}

/** Continues the count of the online hours. If midnight has passed while the application was closed, a new day begins. */
async function resumeOnlineHours(): Promise<void> {
  liveState.onlineHoursStamp = await OnlineHoursStore.getLastOnlineHoursTimestamp()
  if (liveState.onlineHoursStamp > 0) rollOverOnlineHours()
}

/** Opens the live link, or takes over the open one. Every screen that needs the link may call this when it opens. */
export function startMQTTService(): void {
  RequestSoundPlayer.prepare()
  liveState.locationTopic = onPlatform('driver_location')
  const bridge = new MqttBridge(connectOptions())
  liveState.bridge = bridge
  bridge.on('onStartCommand', resumeOnlineHours)
  attachLiveChannelHandlers(bridge)
  bridge.on('onLocationChanged', handleLocationFix)
}

/** Subscribes to one more topic for as long as this link lasts. Rejects if that fails. */
export async function subscribedMQTTTopic(topic: string, qos: 0 | 1 | 2): Promise<void> {
  await liveState.bridge?.subscribe(topic, qos)
}

function catchUpAtWork(): void {
  const { is_logged_in, isOnline } = store.getState().session
  if (is_logged_in && isOnline) catchUp()
}

const returns = AppState.addEventListener('change', state => {
  if (state === 'active') catchUpAtWork()
})
// If a job was given to another driver, only the screen of a running taxi trip notices that by itself.
EventBus.listen('driver_change', 'LiveChannelService', catchUpAtWork)
EventBus.listen('late_answer', 'LiveChannelService', catchUpAtWork)
onExit(() => returns.remove())

/** Closes the link and opens a new one at once, so that the driver need not wait until the phone tries again by itself. */
export function restartMqttService(): void {
  const screen_name = screenName()
  RemoteLogger.i('MQTT Service Disconnecting', { event_name: 'MQTTDisconnectService', screen_name })
  liveState.bridge?.disconnect()
  RemoteLogger.i('MQTT Service Restarting', { event_name: 'MQTTRestartService', screen_name })
  startMQTTService()
}

/** Sets whether the phone reports its position more often, as during a job. */
export function increaseLocationFrequency(isHigher: boolean): void {
  liveState.bridge?.increaseLocationFrequency(isHigher)
}
