import type { IPublishPacket, MqttClient } from 'mqtt'
import { DeviceEventEmitter } from 'react-native'
import type { LocationFix } from '#/base/geo'
import type { Id } from '#/base/ids'
import { onExit } from './application'
import { startBeat } from './backgroundTimer'
import { brokerAddress, forgetOldSessions, sessionName } from './brokerSession'
import { repeatPosition, setHigherFrequency, startLocationStream } from './locationStream'
import { isSidelined } from './pageLock'
import { steadyTime } from './phoneClock'
import { followReachability, pauseBefore } from './reachability'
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
  /**
   * `age` comes with what may have waited for the phone: milliseconds, at most. It is infinite where the phone cannot know
   * it.
   */
  message: { topic: string; data: string; age?: number }
  gps_changed: { gps_status: boolean }
  onLocationChanged: LocationFix
}

export const NATIVE_EVENTS = 'native_events'

/**
 * Milliseconds without a link until the driver is told, and may begin anew. On a slow line it takes long to open, and whoever
 * begins anew waits only longer.
 */
const PATIENCE = 15_000

/** Milliseconds after which a link has proved that the broker is well: one that breaks sooner counts as opened in vain. */
const PROVEN = 30_000

/** Milliseconds that the broker has to show that a link has outlived a sleep. */
const SIGN_OF_LIFE = 1200
/** Milliseconds by which its sign of life may come late on a slow line. */
const SLOWNESS = 5000
/** The broker sends no more than this before the phone has confirmed some of it. */
const UNCONFIRMED = 20

type Link = {
  inbox: string
  /** What it was asked to listen to. The broker may go on with what an earlier one has asked for. */
  topics: Set<string>
  client?: MqttClient
  isUp: boolean
  /** The `steadyTime` at which it came up. */
  upSince?: number
  fault?: string
  /** The page has slept since it was opened. */
  hasSlept?: boolean
  /** What comes now may have waited for the phone. */
  isBehind: boolean
  /** Something has come since the inbox was last asked for. */
  hasNews?: boolean
  /** The broker has answered since the page last slept. */
  hasAnswered?: boolean
}

/** Up or on its way. */
let link: Link | undefined
/** The inbox whose link broke: its next link is a reconnection. */
let lostInbox: string | undefined
/** Set from the first connection asked for until the driver wants none. */
let service:
  | { options: MqttConnectOptions; stopLocationStream(): void; sleep: ReturnType<typeof followSleep> }
  | undefined
let warning: ReturnType<typeof setTimeout> | undefined
/** How often a lost link has been opened in vain. */
let failures = 0
let stopWaiting = () => {}
/** Set while there is no link. */
let unfollowWay: (() => void) | undefined
/** The `steadyTime` by which the phone had all that was sent to it. */
let hadAllAt = Number.NEGATIVE_INFINITY
/** The last messages. */
let lately: string[] = []

function emit<Name extends keyof MqttNativeEvents>(event: Name, data: MqttNativeEvents[Name]): void {
  DeviceEventEmitter.emit(NATIVE_EVENTS, { event, data })
}

function warnLater(): void {
  warning ??= setTimeout(() => {
    warning = undefined
    emit('disconnectOnDelay', {})
  }, PATIENCE)
}

function stopWarning(): void {
  clearTimeout(warning)
  warning = undefined
}

const inboxOf = ({ company_id, user_id }: MqttConnectOptions) => `users/${company_id}/${user_id}`

/** Opens a link that nobody has ended, unless it is on its way. */
function bringBackLink(): void {
  if (service && !link && !isSidelined()) begin(service.options)
}

/**
 * When the broker restarts, all phones lose their links together, and must not all be back in the same second: each waits
 * for a time of its own.
 */
function bringBackLater(): void {
  stopWaiting()
  const pause = pauseBefore(failures++) * (0.5 + Math.random())
  stopWaiting = startBeat(Math.round(pause), bringBackLink)
}

/**
 * Ends a link whose place another is to take. The browser opens only one socket at a time to an address, so the next link
 * would wait for one that is still opening, and `end` gives such a socket up only when it is forced to.
 */
const endLink = ({ client, isUp }: Link) => client?.end(!isUp)

/** A link that was begun in a dead spot may hang long after its end. */
function giveUpOpening(): void {
  if (!link || link.isUp) return
  const hanging = link
  link = undefined
  endLink(hanging)
}

/**
 * No link opens in a dead spot, so at its end the count begins anew, and another link is tried soon. One that is on its way
 * stays if the phone has only had no answer yet: on a slow line it may be about to open.
 */
function followWay(): void {
  let isUnsure = false
  let isCutOff = false
  unfollowWay ??= followReachability(({ isInternetReachable }) => {
    if (!isInternetReachable) {
      isUnsure = true
      isCutOff ||= isInternetReachable === false
      return
    }
    if (isCutOff) giveUpOpening()
    if (isUnsure) {
      failures = 0
      if (!link) bringBackLater()
    }
    isUnsure = isCutOff = false
  })
}

function stopFollowingWay(): void {
  unfollowWay?.()
  unfollowWay = undefined
}

const isEndedBySleep = ({ hasSlept }: Link) => !!hasSlept && !!service?.sleep.hasJustWoken()

function noteEnd(ended: Link): void {
  if (link !== ended) return
  link = undefined
  warnLater()
  followWay()
  const { isUp, upSince = steadyTime(), fault, inbox } = ended
  if (steadyTime() - upSince > PROVEN) failures = 0
  if (fault || !isUp) emit('error', fault ?? 'The broker does not answer')
  if (isUp) {
    lostInbox = inbox
    emit('disconnect', {})
  }
  if (isEndedBySleep(ended)) bringBackLink()
  else bringBackLater()
}

function noteUp(opened: Link): void {
  stopWarning()
  stopFollowingWay()
  opened.isUp = true
  opened.upSince = steadyTime()
  const reconnect = lostInbox === opened.inbox
  lostInbox = undefined
  emit('connect', { reconnect })
  // The dispatcher sees the driver at once, not at his next position.
  repeatPosition()
  forgetOldSessions()
}

/**
 * Asks for the inbox, which does no harm when it is done again. The broker sends what has waited in portions, so the phone
 * has all of it once nothing comes before the answer.
 */
function listen(asked: Link): void {
  const { client, inbox } = asked
  asked.isBehind = true
  asked.hasNews = false
  client?.subscribe(inbox, { qos: 1 }, error => {
    if (link !== asked) return
    asked.hasAnswered = true
    if (error) {
      // Without the inbox no request would ever arrive, so it counts as broken.
      if (!asked.isUp) asked.fault = error.message
      client.end(true)
    } else if (asked.hasNews) listen(asked)
    else {
      asked.isBehind = false
      hadAllAt = steadyTime()
      if (!asked.isUp) noteUp(asked)
    }
  })
}

/** A link that is awake hears from the broker at least as often as it asks whether that is there. */
function noteSign(heard: Link, keepAlive: number): void {
  if (link !== heard || heard.isBehind) return
  if (steadyTime() - hadAllAt > keepAlive * 1000 + SLOWNESS) listen(heard)
  else hadAllAt = steadyTime()
}

function take(taker: Link, topic: string, { payload, dup, retain }: IPublishPacket): void {
  if (link !== taker) return
  taker.hasNews = true
  const data = payload.toString()
  // What the phone has had, but could not confirm as the link broke, is sent again.
  const isEcho = dup && lately.includes(data)
  if (isEcho || !taker.topics.has(topic)) return
  lately = [...lately, data].slice(-UNCONFIRMED)
  // What the broker gives to each new link may be of any age.
  const age = retain ? Number.POSITIVE_INFINITY : steadyTime() - hadAllAt
  emit('message', { topic, data, ...((retain || taker.isBehind) && { age }) })
}

/** A link that a sleep has ended takes words for a moment more, and the browser calls each of them an error. */
class LiveSocket extends WebSocket {
  override send(data: Parameters<WebSocket['send']>[0]): void {
    if (this.readyState === WebSocket.OPEN) super.send(data)
  }
}

async function open(opened: Link, options: MqttConnectOptions): Promise<void> {
  const { connect } = await import('mqtt')
  if (link !== opened) return
  const client = connect(brokerAddress(), {
    clientId: sessionName(opened.inbox, options.client_id),
    // The broker keeps what comes while the phone sleeps or has no network.
    clean: false,
    username: options.username,
    password: options.password,
    keepalive: options.keepAlive,
    connectTimeout: options.connectionTimeout * 1000,
    reconnectPeriod: 0,
    createWebsocket: (address, protocols) => new LiveSocket(address, protocols),
    will: {
      topic: options.willtopic,
      payload: options.willMsg,
      qos: options.willQos,
      retain: false,
    },
  })
  opened.client = client
  client.on('connect', () => listen(opened))
  client.on('packetreceive', () => noteSign(opened, options.keepAlive))
  client.on('message', (topic, _payload, packet) => take(opened, topic, packet))
  client.on('error', error => {
    opened.fault = error.message
  })
  client.on('close', () => {
    // Else those who wait for an answer would wait for ever.
    for (const id of Object.keys(client.outgoing)) client.removeOutgoingMessage(Number(id))
    noteEnd(opened)
  })
}

function begin(options: MqttConnectOptions): void {
  stopWaiting()
  const inbox = inboxOf(options)
  const opened: Link = { inbox, topics: new Set([inbox]), isUp: false, isBehind: true }
  link = opened
  warnLater()
  followWay()
  open(opened, options).catch(error => {
    opened.fault = String(error)
    noteEnd(opened)
  })
}

/** A link can die without a word. One that shows no sign of life in so many milliseconds is opened anew. */
function checkLink(patience: number): void {
  const checked = link
  if (!checked?.isUp || isSidelined()) return
  checked.hasAnswered = false
  listen(checked)
  setTimeout(() => {
    if (link !== checked || checked.hasAnswered) return
    checked.client?.end(true)
    noteEnd(checked)
    bringBackLink()
  }, patience)
}

function checkAfterSleep(): void {
  if (link) link.hasSlept = true
  checkLink(SIGN_OF_LIFE)
  bringBackLink()
}

window.addEventListener('online', () => checkLink(SLOWNESS))
document.addEventListener('visibilitychange', () => {
  if (!document.hidden) bringBackLink()
})

/** The link between the driver's phone and the platform's broker. Until it is ended here, it comes back by itself. */
export const Mqtt = {
  /** Takes `MqttConnectOptions` as JSON text. A link of the same driver that is up or on its way stays. */
  connect(optionsText: string): void {
    if (isSidelined()) return
    const options: MqttConnectOptions = JSON.parse(optionsText)
    emit('onStartCommand', {})
    service ??= {
      options,
      stopLocationStream: startLocationStream(
        fix => emit('onLocationChanged', fix),
        isOn => emit('gps_changed', { gps_status: isOn }),
      ),
      sleep: followSleep(checkAfterSleep),
    }
    service.options = options
    if (link?.inbox === inboxOf(options)) return
    if (link) endLink(link)
    begin(options)
  },

  disconnect(): void {
    if (!service) return
    service.stopLocationStream()
    service.sleep.stop()
    service = undefined
    failures = 0
    stopWaiting()
    stopFollowingWay()
    stopWarning()
    if (link?.isUp) lostInbox = undefined
    if (link) endLink(link)
    link = undefined
    emit('disconnect', {})
  },

  async isConnected(): Promise<boolean> {
    return !!link?.isUp
  },

  /** With a quality of 1 the promise settles once the broker has the message, or the link has broken before. */
  async publish(topic: string, payload: string, qos: 0 | 1): Promise<void> {
    if (!link?.isUp || isSidelined()) throw new Error('There is no link')
    await link.client?.publishAsync(topic, payload, { qos })
  },

  async subscribe(topic: string, qos: 0 | 1 | 2): Promise<void> {
    if (!link?.isUp) throw new Error('There is no link')
    link.topics.add(topic)
    await link.client?.subscribeAsync(topic, { qos })
  },

  /** Positions come more often while a job runs. */
  increaseLocationFrequency: setHigherFrequency,
}

onExit(Mqtt.disconnect)
