// For tests: counts a driver's hours as the application does. Only the test changes the state of the live link.
import { DeviceEventEmitter } from 'react-native'
import type { LocationFix } from '#/base/geo'
import { OnlineHoursStore } from '#/core/hours/OnlineHoursStore'
import { setSessionField, store } from '#/core/store/store'
import { startMQTTService } from '#/live/channel/LiveChannelService'
import { DriverHomeApi } from '#/net/clients/DriverHomeApi'
import { Mqtt, type MqttNativeEvents, NATIVE_EVENTS } from '#/platform/Mqtt'

let isUp = false
Object.assign(Mqtt, { connect: () => {}, disconnect: () => {}, isConnected: async () => isUp })

/**
 * Waits for all earlier changes of the stored hours. The store works in order, so they are done when this later
 * question has its answer.
 */
const done = () => OnlineHoursStore.getTotalOnlineHours()

async function emit<Name extends keyof MqttNativeEvents>(event: Name, data: MqttNativeEvents[Name]) {
  DeviceEventEmitter.emit(NATIVE_EVENTS, { event, data })
  await done()
}

export function signIn(id: number): void {
  store.dispatch(setSessionField('user', { id }))
  store.dispatch(setSessionField('is_logged_in', true))
  store.dispatch(setSessionField('token', 'Token 1'))
  startMQTTService()
}

export async function connect(): Promise<void> {
  isUp = true
  await emit('onStartCommand', {})
  await emit('connect', { reconnect: false })
}

/** The link comes back by itself, in the same page. */
export async function reconnect(): Promise<void> {
  isUp = true
  await emit('connect', { reconnect: true })
}

export async function disconnect(): Promise<void> {
  isUp = false
  await emit('disconnect', {})
}

export async function goOffline(): Promise<void> {
  const reported = DriverHomeApi.updateOnlineHrs(true)
  await disconnect()
  await reported
  await done()
}

export const fix = () => emit('onLocationChanged', { latitude: 0, longitude: 0 } satisfies LocationFix)

export { OnlineHoursStore }
