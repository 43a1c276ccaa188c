import { isSameId } from '#/base/ids'
import { type Service, serviceOf } from '#/config/codes/services'
import { store } from '#/core/store/store'
import type { ListedJob } from '#/core/store/TripSlice'
import { askOwnJobs } from '#/net/clients/ownJobsApi'
import { timeOf, toMilliseconds } from '#/rules/dates'
import { getDriverServiceTypes } from '#/rules/driverServices'
import { startOfBooking } from '#/rules/startOfBooking'
import { listedJobs, replaceListed } from './listedJobs'

/** Some services write a date text, others Unix seconds. */
const readTime = (time: string | number = '') =>
  time !== '' && Number.isFinite(Number(time)) ? toMilliseconds(Number(time)) : timeOf(time)

type OnRead = (service: Service, known: ListedJob[]) => void

async function readList(service: Service, onRead?: OnRead): Promise<void> {
  const driver = store.getState().session.user?.id
  if (!driver) return
  const before = listedJobs()
  const jobs = await askOwnJobs(service, driver)
  if (!isSameId(store.getState().session.user?.id, driver)) return
  const found = jobs.map(({ id, status, time }) => {
    const startsAt = startOfBooking(service, readTime(time))
    // One without a time may be started at once.
    return { id, status, type: service, ...(startsAt > 0 && { startsAt }) }
  })
  const known = listedJobs()
  replaceListed(service, found, before)
  onRead?.(service, known)
}

/**
 * Learns which orders, cargo and bookings the server has the driver on. A list that gives no answer stays as the phone
 * knows it. Resolves when all have been asked. `active` is the type of the job that the server names: he may work its
 * service no more. `onRead` hears what the phone had listed before.
 */
export async function readLists({
  active,
  onRead,
}: {
  active?: number
  onRead?: OnRead
} = {}): Promise<void> {
  const known = [...getDriverServiceTypes(), ...listedJobs().map(({ type }) => type), active]
  const services = new Set(known.flatMap(type => serviceOf(type) ?? []))
  await Promise.allSettled([...services].map(service => readList(service, onRead)))
}
