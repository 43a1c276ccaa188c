import { isSameId } from '#/base/ids'
import { type Service, serviceOf } from '#/config/codes/services'
import { isSameJob } from '#/core/store/jobNames'
import { store } from '#/core/store/store'
import type { CurrentTrip, ListedJob } from '#/core/store/TripSlice'
import { askOwnJobs } from '#/net/clients/ownJobsApi'
import { timeOf } from '#/rules/dates'
import { getDriverServiceTypes } from '#/rules/driverServices'
import { startOfBooking } from '#/rules/startOfBooking'
import { askIfGivenBack, followUp } from './followUp'
import { isHeld, isWithoutScreen, takeNextTrip } from './heldJobs'
import { isAskedFor, isGone } from './lastWord'
import { asBooking, isListed, isListKnown, isLoad, listedJobs, replaceListed } from './listedJobs'
import { tellNews } from './missedNews'

type Options = {
  /**
   * The job that the server names as the active one. Its list is read even if the driver no longer works for that
   * service.
   */
  active?: CurrentTrip
}

/**
 * Finds out whether the driver still has this job. A held job has a screen that asks for itself, but an order may be
 * without one. An accepted job counts only once the server says that it is his.
 */
async function findOut(job: ListedJob): Promise<ListedJob[]> {
  if (isHeld(job) && !isWithoutScreen(job)) return [job]
  const found = await followUp(job)
  const isOnlyAskedFor = found === job && isAskedFor(job) && !isListed(job)
  return found && !isOnlyAskedFor ? [found] : []
}

/**
 * Finds the jobs that the driver has, but that the server's list lacks. That can be any job that the phone had in the
 * list. It can also be the active job if that is a load, because the server's list of cargo only holds bookings.
 */
async function findMissing(
  service: Service,
  listed: ListedJob[],
  active?: CurrentTrip,
): Promise<ListedJob[]> {
  const carried = isLoad(service) ? [active] : []
  const missing = [...listedJobs(), ...carried].filter(
    (job, place, all): job is ListedJob =>
      job?.id !== undefined &&
      job.type === service &&
      !listed.some(each => isSameJob(each, job)) &&
      all.findIndex(each => isSameJob(each, job)) === place,
  )
  return (await Promise.all(missing.map(findOut))).flat()
}

async function readList(service: Service, { active }: Options): Promise<void> {
  const driver = store.getState().session.user?.id
  if (!driver) return
  const before = listedJobs()
  const jobs = await askOwnJobs(service, driver)
  const named = jobs.map(({ isBooked, time, ...own }) => {
    const job = { ...own, type: service }
    return isBooked ? asBooking(job, startOfBooking(service, timeOf(time))) : job
  })
  const listed = named.filter(job => !isGone(job))
  for (const job of named) if (isGone(job)) askIfGivenBack(job, () => readLists())
  const missing = await findMissing(service, listed, active)
  if (!isSameId(store.getState().session.user?.id, driver)) return
  const known = listedJobs()
  const isFirst = !isListKnown(service)
  const isBegun = (job: ListedJob) => known.some(each => isSameJob(each, job) && each.startsAt === undefined)
  const found = listed.map(job => (isBegun(job) ? { ...job, startsAt: undefined } : job))
  replaceListed(service, [...found, ...missing], before)
  // An order that has left the list may have made room for a ride.
  takeNextTrip()
  tellNews(service, isFirst ? listedJobs() : known)
}

/**
 * Reads the driver's orders, loads and bookings from the server. If a list cannot be read, the phone keeps what it had.
 * Resolves when the reading of all lists has ended.
 */
export async function readLists(options: Options = {}): Promise<void> {
  const known = [...getDriverServiceTypes(), ...listedJobs().map(({ type }) => type), options.active?.type]
  const services = new Set(known.flatMap(type => serviceOf(type) ?? []))
  await Promise.allSettled([...services].map(service => readList(service, options)))
}
