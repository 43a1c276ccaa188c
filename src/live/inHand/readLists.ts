import { isSameId } from '#/base/ids'
import { type Service, serviceOf } from '#/config/codes/services'
import { isSameJob } from '#/core/store/jobNames'
import { store } from '#/core/store/store'
import type { CurrentTrip, ListedJob } from '#/core/store/TripSlice'
import { askOwnJobs } from '#/net/clients/ownJobsApi'
import { timeOf, toMilliseconds } from '#/rules/dates'
import { getDriverServiceTypes } from '#/rules/driverServices'
import { startOfBooking } from '#/rules/startOfBooking'
import { findCarried } from './findCarried'
import { asBooking, listedJobs, replaceListed } from './listedJobs'

/** Some services write a date text, others Unix seconds. */
const readTime = (time: string | number = '') =>
  time !== '' && Number.isFinite(Number(time)) ? toMilliseconds(Number(time)) : timeOf(time)

type Options = {
  /** The job that the server names as the active one. The driver may work its service no more. */
  active?: CurrentTrip
  /** Hears what the phone had listed before. */
  onRead?: (service: Service, known: ListedJob[]) => void
}

async function readList(service: Service, { active, onRead }: Options): Promise<void> {
  const driver = store.getState().session.user?.id
  if (!driver) return
  const before = listedJobs()
  const jobs = await askOwnJobs(service, driver)
  const listed = jobs.map(({ id, status, isBooked, time }) => {
    const job = { id, status, type: service }
    return isBooked ? asBooking(job, startOfBooking(service, readTime(time))) : job
  })
  const lost: ListedJob[] = []
  const carried = await findCarried(service, listed, active, job => lost.push(job))
  if (!isSameId(store.getState().session.user?.id, driver)) return
  const known = listedJobs()
  const isBegun = (job: ListedJob) => known.some(each => isSameJob(each, job) && each.startsAt === undefined)
  const found = listed.map(job => (isBegun(job) ? { ...job, startsAt: undefined } : job))
  replaceListed(service, [...found, ...carried], before)
  onRead?.(service, [...known, ...lost])
}

/**
 * Learns which orders, cargo and bookings the server has the driver on. A list that gives no answer stays as the phone
 * knows it. Resolves when all have been asked.
 */
export async function readLists(options: Options = {}): Promise<void> {
  const known = [...getDriverServiceTypes(), ...listedJobs().map(({ type }) => type), options.active?.type]
  const services = new Set(known.flatMap(type => serviceOf(type) ?? []))
  await Promise.allSettled([...services].map(service => readList(service, options)))
}
