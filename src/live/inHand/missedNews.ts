import { within } from '#/base/within'
import type { Service } from '#/config/codes/services'
import { EventBus } from '#/core/EventBus'
import { routesOfJob } from '#/core/navigation/jobRoutes'
import { isSameJob, keyOf } from '#/core/store/jobNames'
import { note } from '#/core/store/jobNotes'
import { store } from '#/core/store/store'
import type { CurrentTrip, ListedJob } from '#/core/store/TripSlice'
import { jobInSight, numberOf, tell } from '#/live/notifications/notices'
import { isHeld } from './heldJobs'
import { openRequestOf } from './keptRequests'
import { isAskedFor, isGone, isKnown, noteHis } from './lastWord'
import { listedJobs, listJob, missedBookings, noteReminder } from './listedJobs'
import { askStanding, numberIn, type Told } from './standing'

// What has changed while the phone slept, or in a message that was lost, the server's records tell. That a job was called
// off is found out by `followUp`.

/** Reminds the driver of a booking by a notice, which leads to his list. */
export function remindOf(booking: ListedJob): void {
  tell({ topic: 'due', job: booking })
  noteReminder(booking)
}

const isGiven = (job: CurrentTrip): boolean => !isHeld(job) && !isKnown(job) && !openRequestOf(job)

/** Milliseconds for which a notice waits for the number of its job. */
const LONGEST_LOOK = 5000

/** The looks at records that are under way: news of one job wait for the same, and keep their order. */
const looks = new Map<string, Promise<Told | undefined>>()

function lookAt(job: CurrentTrip): Promise<Told | undefined> {
  const look = within(LONGEST_LOOK, askStanding(job, true)).finally(() => looks.delete(keyOf(job)))
  looks.set(keyOf(job), look)
  return look
}

/**
 * Tells the driver of a job that the server has given to him. A notice names it by the number, which only the record tells
 * of one that stands in no list yet. Should that say that the job is his no more, there is nothing to tell.
 */
export async function tellOfOwn(topic: 'given' | 'started' | 'ready', job: CurrentTrip): Promise<void> {
  const look = looks.get(keyOf(job)) ?? (job.id === undefined || numberOf(job) ? undefined : lookAt(job))
  if (look) {
    const { standing = 'his', record } = (await look) ?? {}
    if (standing !== 'his') return
    if (record) note(job, { number: numberIn(record) })
  }
  if (!isGone(job)) tell({ topic, job })
}

/**
 * The server has him on a job that the phone did not know. Unless he has asked for it, somebody has given it to him. False
 * when it is no news.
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
 * Tells the driver what is new in the list of a service, or keeps it until he is online. `known` is what the phone had
 * listed until the server told.
 */
export function tellNews(service: Service, known: ListedJob[]): void {
  const { isOnline } = store.getState().session
  for (const job of listedJobs().filter(({ type }) => type === service)) {
    const before = known.find(each => isSameJob(each, job))
    const isNew = !before || !!before.isUntold
    const isUntold = isNew && !isOnline && isGiven(job)
    if (!!job.isUntold !== isUntold) listJob({ ...job, isUntold })
    if (!isOnline) continue
    if (isNew) {
      // A list that stands in the home opens there.
      if (tellIfGiven(job) && !routesOfJob(service)?.list) EventBus.post('own_jobs', service)
    } else if (job.isReady && !before.isReady && !isSameJob(jobInSight(), job)) tell({ topic: 'ready', job })
  }
  if (!isOnline) return
  for (const job of missedBookings())
    if (job.type === service && !isHeld(job) && !isAskedFor(job) && !openRequestOf(job)) remindOf(job)
}
