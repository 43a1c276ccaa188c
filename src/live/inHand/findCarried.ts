import { STATUS_COMPLETED, TRIP_TYPE_CARGO } from '#/config/codes/Constants'
import { isSameJob } from '#/core/store/jobNames'
import { notesOf } from '#/core/store/jobNotes'
import type { CurrentTrip, ListedJob } from '#/core/store/TripSlice'
import { CargoTripApi } from '#/net/clients/CargoTripApi'
import { isOnTrip } from '#/rules/isOnTrip'
import { dropJob, endedJob, isHeld, unsettledJob } from './heldJobs'
import { dueJobs } from './listedJobs'
import { askStanding } from './ownRecord'
import { pathOf } from './roads'
import { keepJobEnd } from './showJobEnd'

/** The server has closed it at this phone's word, and the reply was lost. */
const isToCollect = (job: CurrentTrip, status: number | undefined) =>
  status === STATUS_COMPLETED && !!notesOf(job).isEndAskedFor

type OnLost = (job: CurrentTrip) => void

async function findOut(job: CurrentTrip, onLost: OnLost): Promise<ListedJob[]> {
  // Its own screen asks for the one that it shows.
  const standing = isHeld(job) ? undefined : await askStanding(job)
  if (!standing) return [job]
  const { isHis, isLost, status, record } = standing
  if (isHis) return [{ ...job, status }]
  if (isToCollect(job, status)) {
    // He has gone on to another customer, and comes back to this one afterwards.
    if (isOnTrip() || endedJob()) return [job]
    const driven = pathOf(job)
    if (driven) CargoTripApi.addTripPath(driven.trip_id, driven.path)
    keepJobEnd(TRIP_TYPE_CARGO, { ...record, id: job.id })
  }
  if (dueJobs().some(each => isSameJob(each, job))) {
    if (isLost) onLost(job)
    dropJob(job)
  }
  return []
}

/**
 * The server lists cargo only until it is picked up, and names one job as the active one though the driver may carry two.
 * So what the phone knows to be under way is over only when its own record says so. `listed` is what the list holds, and
 * `onLost` hears of what somebody has taken from the driver.
 */
export async function findCarried(
  service: number,
  listed: ListedJob[],
  active: CurrentTrip | undefined,
  onLost: OnLost,
): Promise<ListedJob[]> {
  if (service !== TRIP_TYPE_CARGO) return []
  const jobs = [...dueJobs(), unsettledJob(), active].filter(
    (job): job is CurrentTrip =>
      job?.id !== undefined && job.type === service && !listed.some(each => isSameJob(each, job)),
  )
  const distinct = jobs.filter((job, place) => jobs.findIndex(each => isSameJob(each, job)) === place)
  return (await Promise.all(distinct.map(job => findOut(job, onLost)))).flat()
}
