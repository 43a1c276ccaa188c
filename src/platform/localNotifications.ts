import { keepSigns, sawNotificationQuestion } from 'phone-views'
import { PermissionsAndroid } from 'react-native'
import { onExit } from './application'
import { device } from './device'
import type { LocalNotification, ShownNotice } from './notificationTray'
import { notePushAllowed, onNotificationOpenedApp, type PushMessage } from './push'
import { findWorker } from './serviceWorker'
import { showNotification } from './showNotification'
import { keepNote, readNote } from './siteNotes'
import { expectSound, soundFile } from './soundFile'
import { untilLoaded } from './untilLoaded'
import { NOTIFICATION_LOOK } from './workerWords'

/**
 * A kind of notifications, with its own sound. A native phone would list the kinds in its settings by `name` and
 * `description`; a browser does not.
 */
export type NotificationChannel = {
  id: string
  name: string
  description: string
  /** One of the application's sounds, or "default" for the phone's own. */
  soundName: string
  vibrates: boolean
}

export type Scheduled = LocalNotification & { date: number }

const SCHEDULED = 'scheduled-notifications'
/** The longest time that a browser's timer can wait. */
const LONGEST_WAIT = 2 ** 31 - 1

const channels = new Map<string, NotificationChannel>()
const tapListeners = new Set<(tapped: PushMessage) => void>()

/** The page's own stand-in for the phone's notifications. Loaded when first needed: most phones never need it. */
let tray: typeof import('./notificationTray') | undefined

/** The file of a channel's own sound. */
const soundOf = (channel?: NotificationChannel) =>
  channel && channel.soundName !== 'default' ? `${channel.soundName}.mp3` : undefined

/** Creates the channel, or replaces the one with the same id. */
export function createChannel(channel: NotificationChannel): void {
  channels.set(channel.id, channel)
  const sound = soundOf(channel)
  if (sound) expectSound(sound)
}

const { POST_NOTIFICATIONS } = PermissionsAndroid.PERMISSIONS

export const checkPermission = (): Promise<boolean> => PermissionsAndroid.check(POST_NOTIFICATIONS)

export async function requestPermission(): Promise<boolean> {
  const isAllowed =
    (await PermissionsAndroid.request(POST_NOTIFICATIONS)) === PermissionsAndroid.RESULTS.GRANTED
  if (isAllowed) notePushAllowed()
  return isAllowed
}

/**
 * Whether the phone shows the driver notifications while he uses another application. Resolves only when he has seen the
 * browser's question for them.
 */
export async function isReachable(): Promise<boolean> {
  if (device.lacksHomeScreen) return false
  if (await checkPermission()) return true
  await sawNotificationQuestion
  return checkPermission()
}

let lastAct = Promise.resolve()

/** Runs one action after the other, so that `cancel` also removes a notification that is only about to show. */
function inTurn(act: () => Promise<void>): Promise<void> {
  lastAct = lastAct.then(act).catch(error => console.warn('Notifications', error))
  return lastAct
}

async function showByPhone(notification: LocalNotification): Promise<void> {
  const {
    id,
    channelId,
    title = document.title,
    subText,
    message,
    data,
    ongoing,
    onlyAlertOnce,
    actions,
  } = notification
  const worker = await findWorker()
  if (!worker) throw new Error('There is no service worker')
  await showNotification(worker, title, {
    ...NOTIFICATION_LOOK,
    tag: id,
    body: subText ? `${subText}\n${message}` : message,
    data,
    ...(channels.get(channelId)?.vibrates === false && { vibrate: [] }),
    renotify: !onlyAlertOnce,
    requireInteraction: ongoing,
    actions,
  })
}

/** Plays a channel's own sound from the page, because browsers have only one sound for all notifications. */
function playSound({ channelId, soundName: wish }: LocalNotification): void {
  // The name may come from a push message, so it counts only if one of the channels has that sound.
  const named = [...channels.values()].find(({ soundName }) => soundName === wish && wish !== 'default')
  const file = soundOf(named ?? channels.get(channelId))
  const sound = file ? soundFile(file) : undefined
  // A request may be ringing with it, and must ring on.
  if (!sound?.isPlaying()) sound?.play()
}

/** Shows a notification on the phone, or in the page itself if the driver does not allow notifications. */
export function show(given: LocalNotification): Promise<void> {
  const notification = { ...given, message: keepSigns(given.message) }
  const { id, data, onlyAlertOnce } = notification
  if (!onlyAlertOnce) playSound(notification)
  async function showOnPage(): Promise<void> {
    tray ??= await untilLoaded(() => import('./notificationTray'))
    tray.showInTray(notification, () => {
      for (const listener of tapListeners) listener({ id, data })
    })
  }
  return inTurn(async () => {
    if (await checkPermission()) await showByPhone(notification).catch(showOnPage)
    else await showOnPage()
  })
}

/** The scheduled notifications that have not been shown yet. */
export function getScheduled(): Scheduled[] {
  try {
    return JSON.parse(readNote(SCHEDULED) ?? '[]')
  } catch {
    return []
  }
}

let timer: ReturnType<typeof setTimeout> | undefined

function keepScheduled(notifications: Scheduled[]): void {
  keepNote(SCHEDULED, JSON.stringify(notifications))
  waitForNext()
}

function showDue(): void {
  const now = Date.now()
  const scheduled = getScheduled()
  for (const { date, ...notification } of scheduled) if (date <= now) show(notification)
  keepScheduled(scheduled.filter(({ date }) => date > now))
}

function waitForNext(): void {
  clearTimeout(timer)
  const next = Math.min(...getScheduled().map(({ date }) => date))
  if (next < Number.POSITIVE_INFINITY)
    timer = setTimeout(showDue, Math.min(Math.max(next - Date.now(), 0), LONGEST_WAIT))
}

/**
 * Shows a notification at this time (milliseconds since 1970). If the application is closed then, it shows at the next
 * start.
 */
export function schedule(notification: LocalNotification, date: number): void {
  keepScheduled([...getScheduled().filter(({ id }) => id !== notification.id), { ...notification, date }])
}

waitForNext()
onExit(() => clearTimeout(timer))

async function takeOffScreen(id?: string): Promise<void> {
  tray?.removeFromTray(id)
  const worker = await navigator.serviceWorker?.getRegistration()
  const shown = await worker?.getNotifications(id === undefined ? {} : { tag: id })
  for (const notification of shown ?? []) notification.close()
}

/** Removes a notification from the phone's screen, and from the scheduled ones. */
export function cancel(id: string): Promise<void> {
  keepScheduled(getScheduled().filter(notification => notification.id !== id))
  return inTurn(() => takeOffScreen(id))
}

/**
 * Removes all matching notifications, also those that the service worker has shown. `isMeant` also gets all that show in
 * the same place: on the phone's screen, or in the page.
 */
export function cancelThose(
  isMeant: (notice: ShownNotice, shown?: readonly ShownNotice[]) => boolean,
): Promise<void> {
  return inTurn(async () => {
    const inPage = tray?.shownInTray() ?? []
    for (const notice of inPage) if (isMeant(notice, inPage)) tray?.removeFromTray(notice.id)
    const worker = await navigator.serviceWorker?.getRegistration()
    const notifications: (Notification & { timestamp?: number })[] = (await worker?.getNotifications()) ?? []
    const shown = notifications.map(({ tag, data, timestamp }) => ({
      id: tag,
      data: data ?? undefined,
      timestamp,
    }))
    for (const [place, notice] of shown.entries()) if (isMeant(notice, shown)) notifications[place]?.close()
  })
}

/** Removes all notifications, shown or scheduled. */
export function cancelAll(): Promise<void> {
  keepScheduled([])
  return inTurn(takeOffScreen)
}

/** Removes the number from the application's icon. */
export function clearBadge(): void {
  navigator.clearAppBadge?.().catch(() => {})
}

/** Calls back for each notification that the driver taps while the application runs. */
export function onTap(listener: (tapped: PushMessage) => void): () => void {
  tapListeners.add(listener)
  const release = onNotificationOpenedApp(listener)
  return () => {
    tapListeners.delete(listener)
    release()
  }
}
