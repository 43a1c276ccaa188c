import { within } from '#/base/within'
import type { Service } from '#/config/codes/services'
import { EventBus } from '#/core/EventBus'
import { routesOfJob } from '#/core/navigation/jobRoutes'
import { isSameJob, keyOf } from '#/core/store/jobNames'
import { note } from '#/core/store/jobNotes'
import { store } from '#/core/store/store'
import type { CurrentTrip, ListedJob } from '#/core/store/TripSlice'
import { jobInSight, numberOf, tell } from '#/live/notifications/notices'
import { isHeld, isUnderWay } from './heldJobs'
import { openRequestOf } from './keptRequests'
import { isAskedFor, isGone, isKnown, noteHis } from './lastWord'
import { listedJobs, listJob, missedBookings, noteReminder } from './listedJobs'
import { askStanding, numberIn, type Told } from './standing'

// Tells the driver of what has changed while the phone slept, or when a message was lost. The phone finds it in the
// server's lists and records. Jobs that were called off are found by `followUp`.

/**
 * Reminds the driver of a booking by a notice. A tap on it opens his list. If he has begun it before its time, he reads
 * nothing: over the screen of this very job, he would think that another one is due.
 */
export function remindOf(booking: ListedJob): void {
  if (isUnderWay(booking)) return
  tell({ topic: 'due', job: booking })
  noteReminder(booking)
}

const isGiven = (job: CurrentTrip): boolean => !isHeld(job) && !isKnown(job) && !openRequestOf(job)

/** Milliseconds for which a notice waits until the number of its job is known. */
const LONGEST_LOOK = 5000

/** The records that are being read, by job. All news of a job wait for the same reading, and so keep their order. */
const looks = new Map<string, Promise<Told | undefined>>()

function lookAt(job: CurrentTrip): Promise<Told | undefined> {
  const look = within(LONGEST_LOOK, askStanding(job, true)).finally(() => looks.delete(keyOf(job)))
  looks.set(keyOf(job), look)
  return look
}

/**
 * Tells the driver of one of his own jobs. The notice names it by its number. If the job is in no list yet, the phone
 * has to read its record for that. If the record says that the job is no longer his, he is told nothing.
 */
export async function tellOfOwn(topic: 'given' | 'started' | 'ready', job: CurrentTrip): Promise<void> {
  const look = looks.get(keyOf(job)) ?? (job.id === undefined || numberOf(job) ? undefined : lookAt(job))
  if (look) {
    const { standing = 'his', record } = (await look) ?? {}
    if (standing !== 'his') return
    if (record) note(job, { number: numberIn(job, record) })
  }
  if (!isGone(job)) tell({ topic, job })
}

/**
 * Call this when the server names a job as the driver's. If he has not accepted it and the phone did not know it, somebody
 * has given it to him, and he is told. Returns false if it is no news.
 */
export function tellIfGiven(job: CurrentTrip): boolean {
  const isNews = isGiven(job)
  if (isNews) {
    noteHis(job)
    tellOfOwn('given', job)
  }
  return isNews
}

/**
 * Tells the driver what is new in his list of a service. While he is offline, the news is kept until he is online. `known`
 * are the jobs that the phone had in its lists before.
 */
export function tellNews(service: Service, known: ListedJob[]): void {
  const { isOnline } = store.getState().session
  for (const job of listedJobs().filter(({ type }) => type === service)) {
    const before = known.find(each => isSameJob(each, job))
    const isNew = !before || !!before.isUntold
    const isUntold = isNew && !isOnline && isGiven(job)
    if (!!job.isUntold !== isUntold) listJob({ ...job, isUntold })
    if (!isOnline) continue
    if (isNew && tellIfGiven(job)) {
      // If the service's list is a part of the home, the home opens it now.
      if (!routesOfJob(service)?.list) EventBus.post('own_jobs', service)
    } else if (job.isReady && !before?.isReady && !isSameJob(jobInSight(), job)) tell({ topic: 'ready', job })
  }
  if (!isOnline) return
  for (const job of missedBookings())
    if (job.type === service && !isHeld(job) && !isAskedFor(job) && !openRequestOf(job)) remindOf(job)
}
