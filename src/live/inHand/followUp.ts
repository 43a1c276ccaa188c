import { within } from '#/base/within'
import type { Service } from '#/config/codes/services'
import type { JobRecord } from '#/core/records/job'
import { type JobName, keyOf } from '#/core/store/jobNames'
import type { CurrentTrip } from '#/core/store/TripSlice'
import { tryLater } from '#/platform/reachability'
import { Strings } from '#/strings/Strings'
import { dropJob, endedJob, isAtJob, isHeld } from './heldJobs'
import { forgetGone, goneFor, isGone, isKnown } from './lastWord'
import { isListed, isLoad } from './listedJobs'
import { loseJob } from './parting'
import { putRoadAside } from './roads'
import { keepJobEnd } from './showJobEnd'
import { askStanding, statusIn } from './standing'

/**
 * The driver has ended a load, the server has closed it, but the reply was lost. So he has not seen yet what to collect:
 * its end screen is kept for him. Returns false while he is with another customer: he comes back to this load afterwards.
 */
function collectFor(type: Service, load: JobRecord): boolean {
  if (isAtJob() || endedJob()) return false
  keepJobEnd(type, load)
  return true
}

/**
 * Call this for a job that the phone has, but that is missing from the server's list or is not its active job. That alone
 * does not prove that the job is over, so this reads the job's own record and acts on it. If the driver
 * still has the job, resolves with a copy of it that has the present status. If the server does not tell, resolves with
 * the same object, and if the job is over or lost, with nothing.
 */
export async function followUp<Job extends CurrentTrip>(job: Job): Promise<Job | undefined> {
  const told = await askStanding(job)
  if (!told) return job
  const { standing, words, isToCollect, record = {} } = told
  if (standing === 'his') return { ...job, status: statusIn(job, record) || job.status }
  if (!isHeld(job) && !isListed(job)) return undefined
  if (standing === 'lost') {
    loseJob(job, { reason: words && Strings[words] })
    return undefined
  }
  if (isToCollect && isLoad(job.type) && !collectFor(job.type, { ...record, id: job.id })) return job
  if (standing === 'done') putRoadAside(job)
  dropJob(job)
  return undefined
}

/** Milliseconds after which the server should know that a job is gone. */
export const CATCHING_UP = 10_000
/** Milliseconds to wait for the record. Some calls never report a result, as when the session ends meanwhile. */
const LONGEST_LOOK = 30_000

const looks = new Set<string>()

/**
 * Call this when the server names a job that is gone. Either it has not heard of that yet, or it has given the job back to
 * the driver. So this waits until the server should know, and then reads the job's record. If the record says that the job
 * is the driver's, `onBack` is called.
 */
export async function askIfGivenBack(job: JobName, onBack: () => void): Promise<void> {
  const key = keyOf(job)
  if (looks.has(key)) return
  looks.add(key)
  await new Promise<void>(resolve => tryLater(resolve, Math.max(CATCHING_UP - goneFor(job), 0)))
  const told = isGone(job) ? await within(LONGEST_LOOK, askStanding(job, true)) : undefined
  looks.delete(key)
  // If the job no longer counts as gone, the server has heard of the loss meanwhile. If it still names the job, that is
  // news.
  if (isGone(job) ? told?.standing !== 'his' : isKnown(job)) return
  forgetGone(job)
  onBack()
}
