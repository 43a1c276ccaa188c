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
import { type ByService, rowOf } from '#/config/codes/services'
import { serviceInList, serviceOnTrip } from '#/core/navigation/jobRoutes'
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

/** Milliseconds for which a notice stands over the screen that shows the same. */
const GLANCE = 10_000
let look: ReturnType<typeof setTimeout> | undefined

/** For a notice that has just come up, the platform's own among them. */
export function endOnceSeen(): void {
  clearTimeout(look)
  look = setTimeout(endSeen, GLANCE)
}

/** What this page has told, by the notice's id. */
const told = new Map<string, LocalNotificationRequest>()

/** Tells the driver by a notice, which takes the place of an earlier one on the same matter. */
export function tell({ topic, job = {}, message, title, data }: News): void {
  const { before = topic, words, leadsTo, channelId }: Topic = TOPICS[topic]
  const notice = {
    id: noticeId({ topic: before, ...job }),
    channelId,
    title: title || jobNumber(numberOf(job)) || undefined,
    message: message ?? words?.(job) ?? '',
    userInfo: data ?? leadsTo?.(job),
  }
  told.set(notice.id, notice)
  sendNotification(notice)
  endOnceSeen()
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

const isOf = ({ type, id }: Matter, job: JobName) =>
  isSameId(id, job.id) && (type === undefined || job.type === undefined || Number(type) === job.type)

/** Ends the notices of one topic: on this job, on all jobs of a service, or on all. */
export const endNotice = (topic: News['topic'], job: JobName = {}): void =>
  end(
    matter =>
      matter.topic === topic &&
      (job.id === undefined ? job.type === undefined || Number(matter.type) === job.type : isOf(matter, job)),
  )

/**
 * Ends what the driver was told of a job: he has it before him, or it is over. What names none is about the one in hand,
 * unless it is of another service.
 */
export function endNotices(job: JobName, by: 'look' | 'end'): void {
  const isInHand = isSameJob(store.getState().trip.currentTrip, job)
  end(matter => {
    const { outlives }: Topic = TOPICS[matter.topic as News['topic']] ?? {}
    if (outlives === 'job' || outlives === by) return false
    const isNamed = matter.id !== undefined
    return isNamed ? isOf(matter, job) : isInHand && isOf({ ...matter, id: job.id }, job)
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

/** He needs no notice of what he has before him. */
function endSeen(): void {
  const { name, params } = screenInSight() ?? {}
  const chat = jobOfChat(params)
  const job = jobInSight()
  const type = serviceInList(name, Object(params).page)
  if (isReading(chat)) endNotice('chat', { id: chat })
  else if (job) endNotices(job, 'look')
  else if (type) endNotice('given', { type })
}

followScreens(endSeen)
// He asks for the job anew, or has been given it back.
followWords((job, word) => {
  if (job.id !== undefined && (word === 'asked' || word === 'his')) endNotice('lost', job)
})
const returns = AppState.addEventListener('change', endSeen)
onExit(() => {
  returns.remove()
  clearTimeout(look)
})
