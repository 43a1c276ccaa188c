import type { IPublishPacket, MqttClient } from 'mqtt'
import { DeviceEventEmitter } from 'react-native'
import type { LocationFix } from '#/base/geo'
import type { Id } from '#/base/ids'
import { onExit } from './application'
import { startBackgroundTimer } from './backgroundTimer'
import { brokerAddress, forgetOldSessions, isSessionKept, sessionName } from './brokerSession'
import { device } from './device'
import { repeatPosition, setHigherFrequency, startLocationStream } from './locationStream'
import { isSidelined } from './pageLock'
import { steadyTime } from './phoneClock'
import { followReachability, pauseBefore } from './reachability'
import { followSleep, onReturn } from './sleep'

/**
 * The settings for the live link between a driver's phone and the broker. `uri` is only for native applications; a page
 * uses another address.
 */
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

/** The events that this module sends, each as `{ event, data }` under the name `NATIVE_EVENTS`. */
export type MqttNativeEvents = {
  /** Somebody has called `connect`. It comes before all events that follow from that. */
  onStartCommand: object
  /** The link is up, and the phone gets the messages in the driver's inbox. */
  connect: { reconnect: boolean }
  /** The link has broken, or was ended with `disconnect`. */
  disconnect: object
  /** There has been no link for some time. */
  disconnectOnDelay: object
  error: string
  /**
   * A message from the broker. If it may have waited there for the phone, `age` is the longest time that it can have
   * waited, in milliseconds. It is infinite if the phone cannot know.
   */
  message: { topic: string; data: string; age?: number }
  gps_changed: { gps_status: boolean }
  onLocationChanged: LocationFix
}

export const NATIVE_EVENTS = 'native_events'

/**
 * Milliseconds without a link until the driver is told and can try again himself. Over a slow connection it takes long
 * to open a link, and to start again would only take longer.
 */
const PATIENCE = 15_000

/**
 * Milliseconds. If a link breaks sooner than this after it came up, it counts as a failed try, because something may be
 * wrong with the broker.
 */
const PROVEN = 30_000

/** Milliseconds in which the broker must answer after a sleep of the phone. Otherwise the link counts as dead. */
const SIGN_OF_LIFE = 1200
/** Milliseconds by which the broker's answer may be late over a slow connection. */
const SLOWNESS = 5000
/**
 * Milliseconds that a link may take to open just after a sleep of the phone. The first socket then often hangs, and the
 * driver would wait for it through the whole time that a slow connection is allowed. Sockets of iPhones hang more often.
 */
const FIRST_TRY = { ios: 6000, android: 12_000 }
/** The most messages that the broker sends before the phone has confirmed some of them. */
const UNCONFIRMED = 20

type Link = {
  inbox: string
  /** The `steadyTime` at which it was begun. */
  begunAt: number
  /** Milliseconds that it may take to open. */
  timeLimit: number
  /** It was begun just after a sleep, and its limit is the short one. */
  isFirstTry: boolean
  /** The topics to which this link has subscribed. The broker may also send messages for topics of an earlier link. */
  topics: Set<string>
  client?: MqttClient
  isUp: boolean
  /** The `steadyTime` at which it came up. */
  upSince?: number
  fault?: string
  /** The page has been asleep since the link was opened. */
  hasSlept?: boolean
  /** The broker may have kept messages from before this link. */
  isResumed: boolean
  /** Messages that come now may have waited at the broker. */
  isBehind: boolean
  /** How often the inbox was subscribed. Only the answer to the last time counts. */
  questions: number
  /** A message has come since then. */
  hasNews?: boolean
}

/** The present link, whether it is up or still being opened. */
let link: Link | undefined
/** The inbox whose link has broken. Its next link is reported as a reconnection. */
let lostInbox: string | undefined
/** Set from the first `connect` until `disconnect`. */
let service:
  | { options: MqttConnectOptions; stopLocationStream(): void; sleep: ReturnType<typeof followSleep> }
  | undefined
let warning: ReturnType<typeof setTimeout> | undefined
/** How many tries in a row have failed. Each failure makes the next pause longer. */
let failures = 0
/**
 * A first try has run out of time, and no link has opened since. The connection may be slow, so later tries have their
 * full time.
 */
let isSlow = false
let stopWaiting = () => {}
/** Set while there is no link. It stops following whether the server can be reached. */
let unfollowNetwork: (() => void) | undefined
/** The last `steadyTime` at which the phone had surely received all messages sent to it. */
let hadAllAt = Number.NEGATIVE_INFINITY
/**
 * The latest messages. After a break the broker may send one of them again, and the application must not get it twice.
 */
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

/** Opens the link again if it was not ended on purpose and is not being opened already. */
function bringBackLink(): void {
  if (service && !link && !isSidelined()) begin(service.options)
}

/**
 * Ends a link. If it is still being opened, `end` must be forced, or its socket would go on opening. The browser opens
 * only one socket at a time to the same address, so the next link would have to wait for it.
 */
const endLink = ({ client, isUp }: Link) => client?.end(!isUp)

/** Gives up a link that is still being opened. */
function giveUpOpening(): void {
  if (!link || link.isUp) return
  const hanging = link
  link = undefined
  endLink(hanging)
}

/**
 * Opens the link again after a pause of random length. When the broker restarts, all phones lose their links at the
 * same moment, and they must not all come back in the same second. If a link is still being opened when the pause ends,
 * it is given up and a new one is begun.
 */
function bringBackLater(): void {
  stopWaiting()
  const pause = pauseBefore(failures++) * (0.5 + Math.random())
  stopWaiting = startBackgroundTimer(Math.round(pause), () => {
    giveUpOpening()
    bringBackLink()
  })
}

/**
 * Opens the link soon after the server can be reached again. Failures without a network say nothing about the broker,
 * so they no longer count. A link that was begun without a network may hang for a long time, so it is replaced if it
 * does not open soon. If there was a network and only the answer was late, the link stays: it may be about to open.
 */
function followNetwork(): void {
  let isUnsure = false
  let isCutOff = false
  unfollowNetwork ??= followReachability(({ isInternetReachable }) => {
    if (!isInternetReachable) {
      isUnsure = true
      isCutOff ||= isInternetReachable === false
      return
    }
    if (isUnsure) {
      failures = 0
      if (!link || isCutOff) bringBackLater()
    }
    isUnsure = isCutOff = false
  })
}

function stopFollowingNetwork(): void {
  unfollowNetwork?.()
  unfollowNetwork = undefined
}

/** How many milliseconds ago its time to open was over. Negative if it still has time. */
const overdue = ({ begunAt, timeLimit }: Link): number => steadyTime() - begunAt - timeLimit

const isEndedBySleep = ({ hasSlept }: Link) => !!hasSlept && !!service?.sleep.hasJustWoken()

function noteEnd(ended: Link): void {
  if (link !== ended) return
  link = undefined
  warnLater()
  followNetwork()
  const { isUp, upSince = steadyTime(), fault, inbox, isFirstTry } = ended
  // If its time was over long ago, the page was asleep meanwhile, and that says nothing about the connection.
  if (isFirstTry && !isUp && overdue(ended) >= 0 && overdue(ended) < SLOWNESS) isSlow = true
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
  stopFollowingNetwork()
  isSlow = false
  opened.isUp = true
  opened.upSince = steadyTime()
  const reconnect = lostInbox === opened.inbox
  lostInbox = undefined
  emit('connect', { reconnect })
  // So the dispatcher sees the driver on the map at once.
  repeatPosition()
  forgetOldSessions()
}

/**
 * Subscribes to the driver's inbox; to do so again does no harm. The broker sends waiting messages in portions, and may
 * send the first one only after its answer. So the phone has received them all once two answers in a row have come
 * without a message before them. `wasQuiet` is true if no message came before the previous answer. If the broker has
 * kept nothing, one answer is enough. `onAnswer` is called at the first answer.
 */
function listen(asked: Link, onAnswer?: () => void, wasQuiet = false): void {
  const { client, inbox } = asked
  const question = ++asked.questions
  asked.isBehind = true
  asked.hasNews = false
  client?.subscribe(inbox, { qos: 1 }, error => {
    if (link !== asked) return
    if (error) {
      // Without the inbox no request would ever arrive, so the link counts as broken.
      if (!asked.isUp) asked.fault = error.message
      client.end(true)
      return
    }
    onAnswer?.()
    if (question < asked.questions) return
    const isQuiet = !asked.hasNews
    if (isQuiet && (wasQuiet || !asked.isResumed)) {
      asked.isBehind = false
      hadAllAt = steadyTime()
    } else listen(asked, undefined, isQuiet)
    if (isQuiet && !asked.isUp) noteUp(asked)
  })
}

/**
 * Called for each packet from the broker. A living link gets at least the answers to its own regular pings. After a
 * longer silence messages may have waited, so the inbox is asked for again.
 */
function noteSign(heard: Link, keepAlive: number): void {
  if (link !== heard || heard.isBehind) return
  if (steadyTime() - hadAllAt > keepAlive * 1000 + SLOWNESS) listen(heard)
  else hadAllAt = steadyTime()
}

function take(taker: Link, topic: string, { payload, dup, retain }: IPublishPacket): void {
  if (link !== taker) return
  // The broker sends a retained message again after each subscription.
  if (!retain) taker.hasNews = true
  const data = payload.toString()
  // If the link broke before the phone could confirm a message, the broker sends it again.
  const isEcho = dup && lately.includes(data)
  if (isEcho || !taker.topics.has(topic)) return
  lately = [...lately, data].slice(-UNCONFIRMED)
  // A retained message, which the broker sends to each new link, may be of any age.
  const age = retain ? Number.POSITIVE_INFINITY : steadyTime() - hadAllAt
  emit('message', { topic, data, ...((retain || taker.isBehind) && { age }) })
}

/**
 * After a sleep, the client may still send for a moment on a socket that has closed. The browser would log an error for
 * each packet.
 */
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
    // So the broker keeps the messages that come while the phone is asleep or has no network.
    clean: false,
    username: options.username,
    password: options.password,
    keepalive: options.keepAlive,
    connectTimeout: opened.timeLimit,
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
    // Otherwise code that waits for an answer would wait for ever.
    for (const id of Object.keys(client.outgoing)) client.removeOutgoingMessage(Number(id))
    noteEnd(opened)
  })
}

function begin(options: MqttConnectOptions): void {
  stopWaiting()
  const inbox = inboxOf(options)
  const isFirstTry = !isSlow && !!service?.sleep.hasJustWoken()
  const opened: Link = {
    inbox,
    begunAt: steadyTime(),
    timeLimit: isFirstTry ? FIRST_TRY[device.os] : options.connectionTimeout * 1000,
    isFirstTry,
    topics: new Set([inbox]),
    isUp: false,
    isResumed: isSessionKept(inbox),
    isBehind: true,
    questions: 0,
  }
  link = opened
  warnLater()
  followNetwork()
  open(opened, options).catch(error => {
    opened.fault = String(error)
    noteEnd(opened)
  })
}

/** Only asks for a sign of life. Unlike after `listen`, what comes meanwhile does not count as old. */
function greet({ client, inbox }: Link, onAnswer: () => void): void {
  client?.subscribe(inbox, { qos: 1 }, error => error || onAnswer())
}

/**
 * Checks whether the link is still alive, because it can die unnoticed. If the broker does not answer within `patience`
 * milliseconds, a new link is opened.
 */
function checkLink(patience: number, ask: typeof greet = listen): void {
  const checked = link
  if (!checked?.isUp || isSidelined()) return
  let hasAnswered = false
  ask(checked, () => {
    hasAnswered = true
  })
  setTimeout(() => {
    if (link !== checked || hasAnswered) return
    checked.client?.end(true)
    noteEnd(checked)
    bringBackLink()
  }, patience)
}

function checkAfterSleep(): void {
  if (link) link.hasSlept = true
  // On an Android phone a link that was being opened may go on, and over a slow connection none would open otherwise.
  if (link && (device.isIOS || overdue(link) >= 0)) giveUpOpening()
  checkLink(SIGN_OF_LIFE)
  bringBackLink()
}

window.addEventListener('online', () => checkLink(SLOWNESS))
// Over a slow connection a living link would not survive a glance at another application if it had to answer as soon as
// after a sleep. Nor has any message waited meanwhile.
onReturn(() => {
  if (!service?.sleep.hasJustWoken()) checkLink(SLOWNESS, greet)
  bringBackLink()
})

/**
 * The live link between the driver's phone and the platform's broker. After a break it is opened again by itself, until
 * `disconnect` is called.
 */
export const Mqtt = {
  /**
   * Opens the link. It takes `MqttConnectOptions` as JSON text. If the same driver already has a link, or one is being
   * opened, that one stays.
   */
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
    stopFollowingNetwork()
    stopWarning()
    if (link?.isUp) lostInbox = undefined
    if (link) endLink(link)
    link = undefined
    emit('disconnect', {})
  },

  async isConnected(): Promise<boolean> {
    return !!link?.isUp
  },

  /**
   * Sends a message. With a `qos` of 1, the promise settles when the broker has the message, or when the link has
   * broken.
   */
  async publish(topic: string, payload: string, qos: 0 | 1): Promise<void> {
    if (!link?.isUp || isSidelined()) throw new Error('There is no link')
    await link.client?.publishAsync(topic, payload, { qos })
  },

  async subscribe(topic: string, qos: 0 | 1 | 2): Promise<void> {
    if (!link?.isUp) throw new Error('There is no link')
    link.topics.add(topic)
    await link.client?.subscribeAsync(topic, { qos })
  },

  /** Has positions reported more often, as during a job. */
  increaseLocationFrequency: setHigherFrequency,
}

onExit(Mqtt.disconnect)
