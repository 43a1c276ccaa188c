import { RemoteLogger } from '#/net/RemoteLogger'
import { liveState } from './liveState'
import { screenName } from './screenName'

/** Sends a record over the live link if it is up. What finds it down is lost: the next one is fresher. */
export function publishIfConnected(topic: string, record: object): void {
  const { bridge } = liveState
  if (!bridge) return
  const publish = async () => {
    if (await bridge.isConnected()) await bridge.publish(topic, JSON.stringify(record))
  }
  publish().catch(error => console.log('Not published', topic, error))
  RemoteLogger.i('MQTT_PUBLISH', { event_name: topic, body: record, screen_name: screenName() })
}
