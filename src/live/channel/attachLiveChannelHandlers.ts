import { AppState } from 'react-native'
import { NOTIFICATION_TYPE, TRIP_TYPE_FOOD_DELIVERY } from '#/config/codes/Constants'
import { EventBus } from '#/core/EventBus'
import { OnlineHoursStore } from '#/core/hours/OnlineHoursStore'
import { isLiveEvent } from '#/core/liveEvents'
import { settleClock } from '#/core/store/jobClock'
import { store } from '#/core/store/store'
import { countsLate, dispatchLiveEvent } from '#/live/events/dispatchLiveEvent'
import { rollOverOnlineHours } from '#/live/hours/rollOverOnlineHours'
import { catchUp, catchUpSoon } from '#/live/inHand/catchUp'
import { isAtJob } from '#/live/inHand/heldJobs'
import { endTopic, tell } from '#/live/notifications/notices'
import { RemoteLogger } from '#/net/reports/RemoteLogger'
import { steadyTime } from '#/platform/phoneClock'
import { Strings } from '#/strings/Strings'
import { UserInboxTopic } from './LiveChannelMessage'
import { liveState } from './liveState'
import type { MqttBridge } from './MqttBridge'
import { readLiveEvent } from './readLiveEvent'
import { screenName } from './screenName'

const isInBackground = () => AppState.currentState === 'background'

async function noteConnect(inbox: string, data: { reconnect: boolean }): Promise<void> {
  liveState.isLossTold = false
  liveState.lostAt = undefined
  endTopic('link')
  EventBus.post('MqttConnect', data)
  catchUp()
  settleClock()
  RemoteLogger.i(data.reconnect ? 'MQTT Reconnected' : 'MQTT Connected', {
    event_name: data.reconnect ? 'MQTTReconnect' : 'MQTTConnect',
    subscribedTopic: inbox,
    screen_name: screenName(),
  })
  const start = await OnlineHoursStore.addOnlineEntry()
  // The link may have been down at midnight.
  rollOverOnlineHours()
  if (start) liveState.onlineHoursStamp = start
}

function noteDisconnect(): void {
  liveState.lostAt ??= steadyTime()
  EventBus.post('MqttDisconnect', {})
  RemoteLogger.i('MQTT Disconnected', { event_name: 'MQTTDisconnect', screen_name: screenName() })
  OnlineHoursStore.addOfflineEntry()
}

function noteLastingLoss(data: object): void {
  EventBus.post('disconnectOnDelay', data)
  // During a long loss, as in a tunnel, this is called several times.
  if (!isInBackground() || liveState.isLossTold) return
  liveState.isLossTold = true
  tell({ topic: 'link', message: Strings.low_internet_msg })
}

function noteError(errorMsg: string): void {
  RemoteLogger.e('MQTT Error', { errorMsg, event_name: 'MQTTError', screen_name: screenName() })
  OnlineHoursStore.addOfflineEntry()
}

function receive(text: string, age?: number): void {
  const event = readLiveEvent(text)
  if (!event) return
  const { eventName, body } = event
  RemoteLogger.i('MQTT Event', {
    event_name: eventName,
    body: JSON.stringify(body ?? null),
    screen_name: screenName(),
  })
  if (age !== undefined && !countsLate(eventName)) {
    catchUpSoon()
    return
  }
  // Events with other names must not reach the bus. They could fake a position, or open an alert that nobody can close.
  if (isLiveEvent(eventName)) EventBus.post(eventName, body)
  dispatchLiveEvent({ ...event, age })
}

/** Tells a courier of new open orders. The area is passed along, because each area has its own list of orders. */
function announceBroadcast(area: string): void {
  if (isAtJob()) return
  const data = { type: NOTIFICATION_TYPE.delivery_broadcast, area }
  tell({ topic: 'open', job: { type: TRIP_TYPE_FOOD_DELIVERY }, data })
}

function noteGps(data: { gps_status: boolean }): void {
  const { is_logged_in, isOnline } = store.getState().session
  const isWorking = is_logged_in && isOnline
  if (isWorking || data.gps_status) EventBus.post('gps_changed', data)
  if (!isWorking) return
  if (data.gps_status) endTopic('position')
  else if (isInBackground())
    tell({
      topic: 'position',
      message: 'It looks like you have turned off your GPS. Please enable GPS for seamless service.',
    })
}

/** Sets the handlers for the link's messages and for its state, then opens the link. */
export function attachLiveChannelHandlers(bridge: MqttBridge): void {
  const { company, user } = store.getState().session
  const inbox = UserInboxTopic(company?.company_id, user?.id)

  bridge.on('disconnect', noteDisconnect)
  bridge.on('disconnectOnDelay', noteLastingLoss)
  bridge.on('error', noteError)
  bridge.on('message', ({ topic, data, age }) => {
    if (topic === inbox) receive(data, age)
    else if (topic.startsWith('servicearea/')) announceBroadcast(topic.split('/').at(-1) ?? '')
  })
  bridge.on('connect', data => noteConnect(inbox, data))
  bridge.on('gps_changed', noteGps)

  // The answer does not matter. While the phone waits for it, the caller can set more handlers.
  const connect = () => bridge.connect()
  bridge.isConnected().then(connect, connect)
}
