import type { MqttClient } from 'mqtt'
import { DeviceEventEmitter } from 'react-native'
import { RunSettings } from '#/base/BuildSettings'
import type { LocationFix } from '#/base/geo'
import type { Id } from '#/base/ids'
import { onExit } from './application'
import { repeatPosition, setHigherFrequency, startLocationStream } from './locationStream'
import { isSidelined } from './pageLock'
import { socketAddress } from './siteAddress'
import { followSleep } from './sleep'

/** What a driver's link to the broker needs. `uri` is the address for phones; a page has one of its own. */
export type MqttConnectOptions = {
  uri: string
  autoReconnect: boolean
  client_id: string
  username: string
  password: string
  willtopic: string
  willMsg: string
  willQos: 0 | 1 | 2
  /** Seconds. */
  keepAlive: number
  user_id: Id
  company_id: Id
  auth: boolean
  /** Seconds. */
  connectionTimeout: number
  /** Trip types, separated by commas. */
  service_type: string
  user_type: number
  trip_id: Id
  is_live: boolean
}

/** All that comes through the one channel, each as {event, data}. */
export type MqttNativeEvents = {
  /** A connection was asked for; comes before all that follows from it. */
  onStartCommand: object
  /** The link is up, and the driver's inbox subscribed. */
  connect: { reconnect: boolean }
  /** The link broke or was ended on request. */
  disconnect: object
  /** There has been no link for a while. */
  disconnectOnDelay: object
  error: string
  message: { topic: string; data: string }
  gps_changed: { gps_status: boolean }
  onLocationChanged: LocationFix
}

export const NATIVE_EVENTS = 'native_events'

/** Milliseconds without a link until the driver is told: it does not come back by itself, so he has to ask for it. */
const PATIENCE = 5000
/** The same while a link is still being opened, because to begin anew would only take longer. */
const PATIENCE_WITH_SLOW_LINES = 15_000

/** Milliseconds that the broker has to show that a link has outlived a sleep. */
const SIGN_OF_LIFE = 1200

type Link = {
  options: MqttConnectOptions
  inbox: string
  client?: MqttClient
  isUp: boolean
  fault?: string
  /** The page has slept since it was opened. */
  hasSlept?: boolean
  /** It was opened in the place of one that a sleep broke, and is not up yet. */
  isMend?: boolean
}

/** Up or on its way. */
let link: Link | undefined
/** The inbox whose link broke: its next link is a reconnection. */
let lostInbox: string | undefined
/** The link that the page's own sleep broke, until another takes its place. */
let toMend: Link | undefined
/** Set from the first connection asked for until the driver wants none. */
let service: { stopLocationStream(): void; sleep: ReturnType<typeof followSleep> } | undefined
let warning: ReturnType<typeof setTimeout> | undefined

function emit<Name extends keyof MqttNativeEvents>(event: Name, data: MqttNativeEvents[Name]): void {
  DeviceEventEmitter.emit(NATIVE_EVENTS, { event, data })
}

function warnAfter(patience: number): void {
  clearTimeout(warning)
  warning = setTimeout(() => emit('disconnectOnDelay', {}), patience)
}

const inboxOf = ({ company_id, user_id }: MqttConnectOptions) => `users/${company_id}/${user_id}`

function isEndedBySleep({ hasSlept, isMend }: Link): boolean {
  // A phone may wake a hidden page and still keep the network from it.
  if (isMend && document.hidden) return true
  return !!service && (service.sleep.isAsleep() || (!!hasSlept && service.sleep.hasJustWoken()))
}

function noteEnd(ended: Link): void {
  if (link !== ended) return
  link = undefined
  warnAfter(PATIENCE)
  const { isUp, fault, inbox } = ended
  if (fault || !isUp) emit('error', fault ?? 'The broker does not answer')
  if (isUp) {
    lostInbox = inbox
    emit('disconnect', {})
  }
  if (link || !isEndedBySleep(ended)) return
  toMend = ended
  if (!service?.sleep.isAsleep() && !(ended.isMend && document.hidden)) mend()
}

function noteSubscribed(subscribed: Link): void {
  if (link !== subscribed) return
  clearTimeout(warning)
  subscribed.isUp = true
  subscribed.isMend = false
  const reconnect = lostInbox === subscribed.inbox
  lostInbox = undefined
  emit('connect', { reconnect })
  // The dispatcher sees the driver at once, not at his next position.
  repeatPosition()
}

async function open(opened: Link): Promise<void> {
  const { options } = opened
  const { connect } = await import('mqtt')
  if (link !== opened) return
  const client = connect(socketAddress(RunSettings.MQTT_URL || 'mqtt'), {
    clientId: options.client_id,
    username: options.username,
    password: options.password,
    keepalive: options.keepAlive,
    connectTimeout: options.connectionTimeout * 1000,
    reconnectPeriod: 0,
    will: {
      topic: options.willtopic,
      payload: options.willMsg,
      qos: options.willQos,
      retain: false,
    },
  })
  opened.client = client
  client.on('connect', () =>
    client.subscribe(opened.inbox, { qos: 1 }, error => {
      if (!error) return noteSubscribed(opened)
      // Without the inbox no request would ever arrive, so it counts as broken.
      opened.fault = error.message
      client.end(true)
    }),
  )
  client.on('message', (topic, payload) => {
    if (link === opened) emit('message', { topic, data: payload.toString() })
  })
  client.on('error', error => {
    opened.fault = error.message
  })
  client.on('close', () => noteEnd(opened))
}

function begin(options: MqttConnectOptions, isMend = false): void {
  const opened: Link = { options, inbox: inboxOf(options), isUp: false, isMend }
  link = opened
  toMend = undefined
  warnAfter(PATIENCE_WITH_SLOW_LINES)
  open(opened).catch(error => {
    opened.fault = String(error)
    noteEnd(opened)
  })
}

/** Under the same name, so that the broker ends the old link now, and does not tell of its death after the return. */
function mend(): void {
  if (toMend && !isSidelined()) begin(toMend.options, true)
}

/** A link can die in a sleep without a word. Asking for the inbox again does no harm, and must be answered. */
function checkAfterSleep(): void {
  const slept = link
  if (!slept) {
    mend()
    return
  }
  slept.hasSlept = true
  if (!slept.isUp || isSidelined()) return
  const giveUp = setTimeout(() => {
    if (link !== slept) return
    slept.client?.end(true)
    noteEnd(slept)
  }, SIGN_OF_LIFE)
  slept.client?.subscribe(slept.inbox, { qos: 1 }, error => {
    if (!error) clearTimeout(giveUp)
  })
}

document.addEventListener('visibilitychange', () => {
  if (!document.hidden) mend()
})

/**
 * The link between the driver's phone and the platform's broker. It comes back by itself only when the page's own sleep
 * broke it, which would not happen to a service of the phone.
 */
export const Mqtt = {
  /** Takes `MqttConnectOptions` as JSON text. A link of the same driver that is up or on its way stays. */
  connect(optionsText: string): void {
    if (isSidelined()) return
    const options: MqttConnectOptions = JSON.parse(optionsText)
    emit('onStartCommand', {})
    service ??= {
      stopLocationStream: startLocationStream(
        fix => emit('onLocationChanged', fix),
        isOn => emit('gps_changed', { gps_status: isOn }),
      ),
      sleep: followSleep(checkAfterSleep),
    }
    if (link?.inbox === inboxOf(options)) return
    link?.client?.end()
    begin(options)
  },

  disconnect(): void {
    if (!service) return
    service.stopLocationStream()
    service.sleep.stop()
    service = undefined
    toMend = undefined
    clearTimeout(warning)
    if (link?.isUp) lostInbox = undefined
    link?.client?.end()
    link = undefined
    emit('disconnect', {})
  },

  async isConnected(): Promise<boolean> {
    return !!link?.isUp
  },

  async publish(topic: string, payload: string): Promise<void> {
    if (!link?.isUp || isSidelined()) throw new Error('There is no link')
    await link.client?.publishAsync(topic, payload)
  },

  async subscribe(topic: string, qos: 0 | 1 | 2): Promise<void> {
    if (!link?.isUp) throw new Error('There is no link')
    await link.client?.subscribeAsync(topic, { qos })
  },

  /** Positions come more often while a job runs. */
  increaseLocationFrequency: setHigherFrequency,
}

onExit(Mqtt.disconnect)
