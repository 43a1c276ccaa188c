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
import { jobOfChat } from '#/live/events/chatLines'
import { keptRequests } from '#/live/inHand/keptRequests'
import { followWords, keptNumber } from '#/live/inHand/lastWord'
import { listedJobs } from '#/live/inHand/listedJobs'
import { onExit } from '#/platform/application'
import { cancelThose } from '#/platform/localNotifications'
import { type Matter, matterOf, noticeId } from '#/platform/matters'
import { steadyTime } from '#/platform/phoneClock'
import { jobNumber } from '#/rules/tripTexts'
import { type StringKey, Strings } from '#/strings/Strings'
import type { LocalNotificationRequest } from './NotificationService'
import { clearNotification, sendNotification } from './PushNotificationHandler'

// A notice belongs to a matter: a topic and, if there is one, a job. Whoever has news names both, and all else follows
// from here: what the driver reads, where a tap leads, and when the notice goes.

/** Without an id it is about jobs of a service, of which nobody has said more. */
type Job = JobName & { number?: Id }

type Data = Record<string, string>

/** By which the driver knows a job; nothing while nobody has told it. */
export const numberOf = (job: Job): Id | undefined =>
  job.number ??
  listedJobs().find(each => isSameJob(each, job))?.number ??
  notesOf(job).number ??
  keptNumber(job)

export const reminderOf = (booking: Job): string => {
  const number = jobNumber(numberOf(booking))
  return Strings.formatString(Strings.schedule_reminder_msg, number && ` ${number}`)
}

const { broadcast, delivery_broadcast, parcel_broadcast } = NOTIFICATION_TYPE
const OPEN_LISTS: { readonly [type: number]: string | undefined } = {
  [TRIP_TYPE_FOOD_DELIVERY]: delivery_broadcast,
  [TRIP_TYPE_PARCEL_DELIVERY]: parcel_broadcast,
}

const GIVEN: ByService<StringKey> = {
  [TRIP_TYPE_NORMAL]: 'NewRequsetHeaderTitle',
  [TRIP_TYPE_RENTAL]: 'NewRentalRequsetHeaderTitle',
  [TRIP_TYPE_PARCEL_DELIVERY]: 'NewBroadcastParcelHeaderTitle',
  [TRIP_TYPE_CARGO]: 'NewCargoRequsetHeaderTitle',
  [TRIP_TYPE_FOOD_DELIVERY]: 'NewMultiOrderHeaderTitle',
}

// Builds before and after this one read them too.
const toList = ({ type }: Job): Data => ({ type: 'own_jobs', service: String(type) })
const toJob = (job: Job): Data =>
  job.id === undefined ? toList(job) : { ...toList(job), job: String(job.id) }

type Topic = {
  /** The topic of which this is an earlier word: the later takes its place. */
  before?: string
  /** Nothing where the news brings its own. */
  words?: (job: Job) => string
  /** What comes back with a tap: `handleRedirection` reads it. */
  leadsTo?: (job: Job) => Data
  channelId?: string
  /** The notice goes when he sees the job's screen, unless it is to outlive that, or even the job. */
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
    // While he works it is his way to the list, and once he is free. It goes as he takes a job up.
    outlives: 'job',
  },

  // Jobs of his own
  given: {
    words: ({ type }) => Strings[rowOf(GIVEN, type) ?? 'NewBroadcastHeaderTitle'],
    // Orders come several at a time, and he looks at them all.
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
  /** In place of the job's number. */
  title?: string
  data?: Data
}

/** What this page has told, by the notice's id. */
const told = new Map<string, LocalNotificationRequest>()

/** When the driver was told something of a service's job that nobody had named yet, by the notice's id. */
const unnamedSince = new Map<string, number>()

/** Milliseconds for which the name of such a job may follow: a list may be slow. */
const LONGEST_NAMING = 60_000

/** Whether the driver was told the same a moment ago, without saying of which job. That notice goes. */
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

/** Tells the driver by a notice, which takes the place of an earlier one on the same matter. */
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
 * The service worker has shown the platform's words on something that the driver was told already: the first ones come
 * back without a sound, or nothing if he has read them.
 */
export function restoreNotice(id: string): void {
  const notice = told.get(id)
  if (notice) sendNotification({ ...notice, onlyAlertOnce: true })
  else clearNotification(id)
}

/** The notices of builds before this one, and the platform's own of a request. They go once no request waits. */
const OLDER = /^(124|777|888|1020|465\d|466[01]|5800)( |$)/

function end(isMeant: (matter: Matter) => boolean): void {
  const isWaiting = keptRequests().some(({ isAccepted }) => !isAccepted)
  for (const id of told.keys()) if (isMeant(matterOf({ id }) ?? { topic: '' })) told.delete(id)
  cancelThose(notice => {
    const matter = matterOf(notice)
    return matter ? isMeant(matter) : !isWaiting && OLDER.test(notice.id ?? '')
  })
}

/** Ends all notices of a topic, or those that concern one service. */
export const endTopic = (topic: News['topic'], service?: number): void =>
  end(matter => matter.topic === topic && (service === undefined || Number(matter.type) === service))

const isAbout = ({ type, id }: Matter, job: JobName) =>
  isSameId(id, job.id) && (type === undefined || job.type === undefined || Number(type) === job.type)

/** Ends the notices of a topic that are about this one job. */
const endTopicOfJob = (topic: News['topic'], job: JobName & { id: Id }): void =>
  end(matter => matter.topic === topic && isAbout(matter, job))

/** Ends what the driver was told about one job, because he looks at its screen or the job is over. */
export function endJobNotices(job: JobName, by: 'look' | 'end'): void {
  const isInHand = isSameJob(store.getState().trip.currentTrip, job)
  end(matter => {
    const { outlives }: Topic = TOPICS[matter.topic as News['topic']] ?? {}
    if (outlives === 'job' || outlives === by) return false
    // A notice that names no job is about the one in hand. Only of new jobs the driver learns in their list which they are.
    const isUnnamed = matter.id === undefined && matter.topic !== 'given'
    return isAbout(isUnnamed && isInHand ? { ...matter, id: job.id } : matter, job)
  })
}

const screenInSight = () =>
  AppState.currentState === 'background' ? undefined : NavigationService.getRoute()

/** Whether the driver has the chat of that job before him. */
export function isReading(job: Id): boolean {
  const route = screenInSight()
  return route?.name === 'Chat' && isSameId(jobOfChat(route.params), job)
}

/** The job whose own screen the driver has before him. */
export function jobInSight(): JobName | undefined {
  const { name, params } = screenInSight() ?? {}
  const type = serviceOnTrip(name)
  const { trip = store.getState().trip.currentTrip } = Object(params) as { trip?: JobName }
  return type && { type, id: trip.id }
}

/** Ends the notices about the chat or the job whose screen the driver sees. */
function endInSight(): void {
  const chat = jobOfChat(screenInSight()?.params)
  const job = jobInSight()
  if (isReading(chat)) endTopicOfJob('chat', { id: chat })
  else if (job) endJobNotices(job, 'look')
}

/** The lists of his own jobs that the driver can see. Each list adds and removes itself. */
const listsInSight = new Set<{ type: Service }>()

/** Milliseconds for which a notice stays over a screen that shows the same. A list may still have to load the new job. */
const GLANCE = 10_000
let glance: ReturnType<typeof setTimeout> | undefined

/** Ends the notices about what is on the screen once the driver has had time to look at it. */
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
// He asks for the job anew, or has been given it back.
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
