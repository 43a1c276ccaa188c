import { DeviceEventEmitter } from 'react-native'
import { Mqtt, type MqttConnectOptions, type MqttNativeEvents, NATIVE_EVENTS } from '#/platform/Mqtt'

type Handler = (data: never) => void

/** The live channel's access to the phone's link to the broker. Only the newest bridge gets the link's events. */
export class MqttBridge {
  private readonly options: MqttConnectOptions
  private readonly handlers = new Map<string, Handler>()

  constructor(options: MqttConnectOptions) {
    this.options = options
    DeviceEventEmitter.removeAllListeners(NATIVE_EVENTS)
    DeviceEventEmitter.addListener(NATIVE_EVENTS, record => this.dispatchEvent(record))
  }

  connect(): void {
    Mqtt.connect(JSON.stringify(this.options))
  }

  disconnect(): void {
    Mqtt.disconnect()
  }

  publish(topic: string, payload: string, qos: 0 | 1 = 0): Promise<void> {
    return Mqtt.publish(topic, payload, qos)
  }

  subscribe(topic: string, qos: 0 | 1 | 2): Promise<void> {
    return Mqtt.subscribe(topic, qos)
  }

  /** Sets the handler of an event. Later handlers of the same event are ignored. */
  on<Name extends keyof MqttNativeEvents>(
    event: Name,
    handler: (data: MqttNativeEvents[Name]) => void,
  ): void {
    if (!this.handlers.has(event)) this.handlers.set(event, handler)
  }

  dispatchEvent({ event, data }: { event?: string; data?: unknown }): void {
    this.handlers.get(event ?? '')?.(data as never)
  }

  isConnected(): Promise<boolean> {
    return Mqtt.isConnected()
  }

  increaseLocationFrequency(isHigher: boolean): void {
    Mqtt.increaseLocationFrequency(isHigher)
  }
}
