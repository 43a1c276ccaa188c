import { within } from '#/base/within'
import { TRIP_TYPE_CARGO } from '#/config/codes/Constants'
import { type JobName, keyOf } from '#/core/store/jobNames'
import type { CurrentTrip } from '#/core/store/TripSlice'
import { tryLater } from '#/platform/reachability'
import { isOnTrip } from '#/rules/isOnTrip'
import { dropJob, endedJob, isHeld } from './heldJobs'
import { forgetGone, goneFor, isGone } from './lastWord'
import { isListed } from './listedJobs'
import { loseJob } from './parting'
import { putRoadAside } from './roads'
import { keepJobEnd } from './showJobEnd'
import { askStanding, statusIn, type Told } from './standing'

/**
 * The server has closed it at this phone's word, and the reply was lost: there is money to collect. False while the
 * driver is with another customer, for he comes back to this one afterwards.
 */
function collectFor(job: JobName, { record }: Told): boolean {
  if (isOnTrip() || endedJob()) return false
  keepJobEnd(TRIP_TYPE_CARGO, { ...record, id: job.id })
  return true
}

/**
 * A list, or the server's word on the active job, lacks one that the phone has. That proves nothing: its own record does,
 * which is read here. Gives the job as it goes on, or as the phone has it where nobody can tell; nothing when it is over.
 */
export async function followUp<Job extends CurrentTrip>(job: Job): Promise<Job | undefined> {
  const told = await askStanding(job)
  if (!told) return job
  const { standing, words, isToCollect, record = {} } = told
  if (standing === 'his') return { ...job, status: statusIn(record) || job.status }
  if (!isHeld(job) && !isListed(job)) return undefined
  if (standing === 'lost') {
    loseJob(job, { words })
    return undefined
  }
  if (isToCollect && job.type === TRIP_TYPE_CARGO && !collectFor(job, told)) return job
  if (standing === 'done') putRoadAside(job)
  dropJob(job)
  return undefined
}

/** Milliseconds for which a server may not know yet that the driver has parted with a job. */
const CATCHING_UP = 10_000
/** Milliseconds. A question may stay without any answer, as when the session ends. */
const LONGEST_LOOK = 30_000

const looks = new Set<string>()

/**
 * The server names a job with which the driver has parted. It may know no better yet, or have given the job back to him: by
 * then the record says that it is his. In that case `onBack` is called, and what the server names is news again.
 */
export async function askIfGivenBack(job: JobName, onBack: () => void): Promise<void> {
  const key = keyOf(job)
  if (looks.has(key)) return
  looks.add(key)
  await new Promise<void>(resolve => tryLater(resolve, Math.max(CATCHING_UP - goneFor(job), 0)))
  const told = isGone(job) ? await within(LONGEST_LOOK, askStanding(job, true)) : undefined
  looks.delete(key)
  if (told?.standing !== 'his' || !isGone(job)) return
  forgetGone(job)
  onBack()
}
