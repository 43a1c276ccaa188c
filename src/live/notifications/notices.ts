import { AppState } from 'react-native'
import { type Id, isSameId } from '#/base/ids'
import {
  NOTIFICATION_TYPE,
  TRIP_TYPE_CARGO,
  TRIP_TYPE_FOOD_DELIVERY,
  TRIP_TYPE_NORMAL,
  TRIP_TYPE_PARCEL_DELIVERY,
  TRIP_TYPE_RENTAL,
} from '#/config/codes/Constants'
import { type ByService, rowOf, type Service } from '#/config/codes/services'
import { serviceOnTrip } from '#/core/navigation/jobRoutes'
import { followScreens, NavigationService } from '#/core/navigation/NavigationService'
import { isSameJob, type JobName } from '#/core/store/jobNames'
import { notesOf } from '#/core/store/jobNotes'
import { store } from '#/core/store/store'
import { jobOfChat } from '#/live/events/jobOfChat'
import { keptRequests } from '#/live/inHand/keptRequests'
import { followWords, keptNumber } from '#/live/inHand/lastWord'
import { listedJobs } from '#/live/inHand/listedJobs'
import { onExit } from '#/platform/application'
import { cancelThose } from '#/platform/localNotifications'
import { type Matter, matterOf, noticeId } from '#/platform/matters'
import type { ShownNotice } from '#/platform/notificationTray'
import { steadyTime } from '#/platform/phoneClock'
import { jobNumber } from '#/rules/tripTexts'
import { type StringKey, Strings } from '#/strings/Strings'
import type { LocalNotificationRequest } from './NotificationService'
import { clearNotification, sendNotification } from './PushNotificationHandler'

// To tell the driver something by a notice, call `tell` with a topic and, if there is one, the job. For each topic, the
// table below says what the notice says, where a tap leads, and when the notice disappears.

/** The job that a notice is about. Without an id, it is about jobs of a service that the server has not named. */
type Job = JobName & { number?: Id }

type Data = Record<string, string>

/** The number by which the driver knows a job. Nothing if the phone does not know it yet. */
export const numberOf = (job: Job): Id | undefined =>
  job.number ??
  listedJobs().find(each => isSameJob(each, job))?.number ??
  notesOf(job).number ??
  keptNumber(job)

/** The text that reminds the driver of a booking. */
const reminderOf = (booking: Job): string => {
  const number = jobNumber(numberOf(booking))
  return Strings.formatString(Strings.schedule_reminder_msg, number && ` ${number}`)
}

const { broadcast, delivery_broadcast, parcel_broadcast } = NOTIFICATION_TYPE
/** Where a tap on a notice of open jobs leads, for services that have their own list of them. */
const OPEN_LISTS: { readonly [type: number]: string | undefined } = {
  [TRIP_TYPE_FOOD_DELIVERY]: delivery_broadcast,
  [TRIP_TYPE_PARCEL_DELIVERY]: parcel_broadcast,
}

/** The text that tells the driver that he was given a job. */
const GIVEN: ByService<StringKey> = {
  [TRIP_TYPE_NORMAL]: 'NewRequsetHeaderTitle',
  [TRIP_TYPE_RENTAL]: 'NewRentalRequsetHeaderTitle',
  [TRIP_TYPE_PARCEL_DELIVERY]: 'NewBroadcastParcelHeaderTitle',
  [TRIP_TYPE_CARGO]: 'NewCargoRequsetHeaderTitle',
  [TRIP_TYPE_FOOD_DELIVERY]: 'NewMultiOrderHeaderTitle',
}

// A notice may be tapped in an older or newer version of the application than the one that has shown it. So keep the
// format of these records.
const toList = ({ type }: Job): Data => ({ type: 'own_jobs', service: String(type) })
const toJob = (job: Job): Data =>
  job.id === undefined ? toList(job) : { ...toList(job), job: String(job.id) }

type Topic = {
  /** The topic whose notice follows later on the same job. It then replaces the notice of this topic. */
  before?: string
  /** The text. Absent if it is always passed to `tell`. */
  words?: (job: Job) => string
  /** The data from which `handleRedirection` knows where a tap leads. */
  leadsTo?: (job: Job) => Data
  channelId?: string
  /**
   * A notice disappears when the driver looks at the job's screen or the job ends. With `look`, it only disappears when
   * the job ends, and with `job`, it stays even then.
   */
  outlives?: 'look' | 'job'
}

const BROADCASTS = '103'

const TOPICS = {
  // Jobs that he may take
  request: {},
  open: {
    words: ({ type }) =>
      type === TRIP_TYPE_PARCEL_DELIVERY
        ? Strings.NewBroadcastParcelHeaderTitle
        : Strings.NewBroadcastHeaderTitle,
    leadsTo: ({ type = 0 }) => ({ type: OPEN_LISTS[type] ?? broadcast }),
    channelId: BROADCASTS,
    // The notice stays when a job ends, because the driver can take an open job then. It disappears when he begins the
    // next one.
    outlives: 'job',
  },

  // Jobs of his own
  given: {
    words: ({ type }) => Strings[rowOf(GIVEN, type) ?? 'NewBroadcastHeaderTitle'],
    // The driver often gets several orders at once, so a tap opens their list.
    leadsTo: job => (job.id === undefined || job.type === TRIP_TYPE_FOOD_DELIVERY ? toList(job) : toJob(job)),
    channelId: BROADCASTS,
  },
  due: { words: reminderOf, leadsTo: toList },
  started: { before: 'ready', words: () => Strings.order_accepted_by_vendor, leadsTo: toJob },
  ready: { words: () => Strings.order_is_ready, leadsTo: toJob },
  chat: { outlives: 'look' },
  lost: { leadsTo: toList, outlives: 'job' },

  // All else
  alarm: { outlives: 'job' },
  payment: { leadsTo: () => ({ type: 'wallet' }), outlives: 'job' },
  plan: { outlives: 'job' },
  link: { outlives: 'job' },
  position: { outlives: 'job' },
} satisfies { [name: string]: Topic }

export type News = {
  topic: keyof typeof TOPICS
  job?: Job
  message?: string
  /** Shown instead of the job's number. */
  title?: string
  data?: Data
}

/** The notices that this page has shown, by their ids. */
const told = new Map<string, LocalNotificationRequest>()

/**
 * The notices that were shown before the phone knew which job they are about: for each id, the `steadyTime` at which it
 * was shown.
 */
const unnamedSince = new Map<string, number>()

/** Milliseconds within which the phone may still learn which job that is. The driver's list may take long to load. */
const LONGEST_NAMING = 60_000

/**
 * Whether the driver has just been told the same without the job. If so, that notice is removed, because the one with
 * the job replaces it.
 */
function takeUnnamed(topic: string, { type, id }: Job): boolean {
  const unnamed = noticeId({ topic, type })
  if (id === undefined) unnamedSince.set(unnamed, steadyTime())
  const since = id === undefined ? undefined : unnamedSince.get(unnamed)
  if (since === undefined || steadyTime() - since > LONGEST_NAMING) return false
  unnamedSince.delete(unnamed)
  told.delete(unnamed)
  clearNotification(unnamed)
  return true
}

/** Shows a notice to the driver. It replaces an earlier one with the same topic and job. */
export function tell({ topic, job = {}, message, title, data }: News): void {
  const { before = topic, words, leadsTo, channelId }: Topic = TOPICS[topic]
  const notice = {
    id: noticeId({ topic: before, ...job }),
    channelId,
    title: title || jobNumber(numberOf(job)) || undefined,
    message: message ?? words?.(job) ?? '',
    userInfo: data ?? leadsTo?.(job),
    ...(takeUnnamed(before, job) && { onlyAlertOnce: true }),
  }
  told.set(notice.id, notice)
  sendNotification(notice)
  endAfterGlance()
}

/**
 * Call this if the service worker has shown a push message that tells the driver nothing new. Its notice has replaced
 * the one of this page, which is now shown again without a sound. If that one has already disappeared, the new one is
 * removed as well.
 */
export function restoreNotice(id: string): void {
  const notice = told.get(id)
  if (notice) sendNotification({ ...notice, onlyAlertOnce: true })
  else clearNotification(id)
}

/**
 * The ids of older versions' notices, and of the platform's notice of a request. These disappear when no request is
 * open.
 */
const OLDER = /^(124|777|888|1020|465\d|466[01]|5800)( |$)/

const MOST_LOSSES = 5

const isOfLoss = (notice: ShownNotice) => matterOf(notice)?.topic === 'lost'

/**
 * Nothing ends the notices of lost jobs. But an Android phone keeps only some 25 notices of an application, and drops each
 * further one without a word, also that of a request. So only the latest of lost jobs stay.
 */
const isOldLoss = (notice: ShownNotice, shown: readonly ShownNotice[]): boolean =>
  isOfLoss(notice) &&
  shown.filter(other => isOfLoss(other) && Number(other.timestamp) > Number(notice.timestamp)).length >=
    MOST_LOSSES

function end(isMeant: (matter: Matter) => boolean): void {
  const isWaiting = keptRequests().some(({ isAccepted }) => !isAccepted)
  for (const id of told.keys()) if (isMeant(matterOf({ id }) ?? { topic: '' })) told.delete(id)
  cancelThose((notice, shown = []) => {
    if (isOldLoss(notice, shown)) return true
    const matter = matterOf(notice)
    return matter ? isMeant(matter) : !isWaiting && OLDER.test(notice.id ?? '')
  })
}

/** Removes all notices of a topic, or only those about one service. */
export const endTopic = (topic: News['topic'], service?: number): void =>
  end(matter => matter.topic === topic && (service === undefined || Number(matter.type) === service))

const isAbout = ({ type, id }: Matter, job: JobName) =>
  isSameId(id, job.id) && (type === undefined || job.type === undefined || Number(type) === job.type)

/** Removes the notices of a topic that are about this job. */
const endTopicOfJob = (topic: News['topic'], job: JobName & { id: Id }): void =>
  end(matter => matter.topic === topic && isAbout(matter, job))

/** Removes the notices about a job, because the driver looks at its screen (`look`) or the job is over (`end`). */
export function endJobNotices(job: JobName, by: 'look' | 'end'): void {
  const isInHand = isSameJob(store.getState().trip.currentTrip, job)
  end(matter => {
    const { outlives }: Topic = TOPICS[matter.topic as News['topic']] ?? {}
    if (outlives === 'job' || outlives === by) return false
    // A notice without a job is about the running one. The exception is a notice of new jobs, which are in the driver's
    // list.
    const isUnnamed = matter.id === undefined && matter.topic !== 'given'
    return isAbout(isUnnamed && isInHand ? { ...matter, id: job.id } : matter, job)
  })
}

const screenInSight = () =>
  AppState.currentState === 'background' ? undefined : NavigationService.getRoute()

/** Whether the driver is looking at the chat of this job. */
export function isReading(job: Id): boolean {
  const route = screenInSight()
  return route?.name === 'Chat' && isSameId(jobOfChat(route.params), job)
}

/** The job whose screen the driver is looking at. */
export function jobInSight(): JobName | undefined {
  const { name, params } = screenInSight() ?? {}
  const type = serviceOnTrip(name)
  const { trip = store.getState().trip.currentTrip } = Object(params) as { trip?: JobName }
  return type && { type, id: trip.id }
}

/** Removes the notices about the chat or the job that the driver is looking at. */
function endInSight(): void {
  const chat = jobOfChat(screenInSight()?.params)
  const job = jobInSight()
  if (isReading(chat)) endTopicOfJob('chat', { id: chat })
  else if (job) endJobNotices(job, 'look')
}

/** The open lists of the driver's own jobs. Each list adds and removes itself. */
const listsInSight = new Set<{ type: Service }>()

/** Milliseconds for which a notice stays if the open screen shows the same. A list may still have to load the new job. */
const GLANCE = 10_000
let glance: ReturnType<typeof setTimeout> | undefined

/** Removes the notices about what the open screen shows, after the driver has had time to look at it. */
export function endAfterGlance(): void {
  clearTimeout(glance)
  glance = setTimeout(() => {
    endInSight()
    if (AppState.currentState === 'background') return
    for (const { type } of listsInSight) endTopic('given', type)
  }, GLANCE)
}

/** A list of the driver's own jobs has come to the front. Returns the function to call when it no longer is. */
export function showOwnJobs(type: Service): () => void {
  const list = { type }
  listsInSight.add(list)
  endAfterGlance()
  return () => {
    listsInSight.delete(list)
  }
}

followScreens(endInSight)
// If the driver accepts a lost job again or gets it back, the notice of its loss is wrong.
followWords(({ type, id }, word) => {
  if (id !== undefined && (word === 'asked' || word === 'his')) endTopicOfJob('lost', { type, id })
})
const returns = AppState.addEventListener('change', () => {
  endInSight()
  endAfterGlance()
})
onExit(() => {
  returns.remove()
  clearTimeout(glance)
})
