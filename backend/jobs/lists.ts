import { type Driver, worksFor } from '../core/drivers.ts'
import type { ApiRequest } from '../core/http.ts'
import { success } from '../core/http.ts'
import type { World } from '../core/World.ts'
import { dateOf, jobsBetween, spanOf } from './history.ts'
import type { Job, Service } from './Job.ts'
import { isOf, isOver, jobsOf, stageOf } from './Job.ts'

type Params = ApiRequest['params']

/** Chooses from all jobs of a service for which a driver was ever asked. They come in order, the oldest first. */
export type Choice = <Details>(jobs: Job<Details>[], params: Params) => Job<Details>[]

/** The open jobs that were announced to the driver, the newest first. */
export const openJobs: Choice = jobs =>
  jobs
    .filter(
      job => job.booking.isBroadcast && stageOf(job) === 'offered' && worksFor(job.driver, job.service.type),
    )
    .toReversed()

/** The jobs that the driver has taken for later and has not picked up yet, the next one first. */
export const scheduledJobs: Choice = jobs =>
  jobs
    .filter(job => job.booking.isScheduled && ['accepted', 'arriving'].includes(stageOf(job)))
    .sort((one, other) => one.due - other.due)

/** The jobs that the driver has completed, and those that were cancelled, the newest first. */
export const pastJobs: Choice = jobs =>
  jobs
    .filter(job => isOver(job) && !['refused', 'missed'].includes(stageOf(job)))
    .sort((one, other) => dateOf(other) - dateOf(one))

/**
 * The page of a list from `start` with `limit` entries, under this key. Without these parameters it is the whole list.
 */
export function pageOf<Entry>(
  entries: Entry[],
  params: Params,
  key: string,
  rowOf: (entry: Entry) => object,
) {
  const start = Number(params.start ?? 0)
  const end = start + Number(params.limit ?? entries.length)
  return { [key]: entries.slice(start, end).map(rowOf), is_last: end >= entries.length ? 'Y' : 'N' }
}

/**
 * A driver's jobs of one service. If the call names dates, it gets the jobs between them, including those of the
 * made-up history.
 */
export const jobsAskedFor = <Details>(
  service: Service<Details>,
  world: World,
  params: Params,
  driver: Driver,
) =>
  (params.start_date === undefined
    ? jobsOf(world, driver)
    : jobsBetween(world, driver, spanOf(params))
  ).filter((job): job is Job<Details> => isOf(service, job))

/** The most jobs in a page, even if the call asks for more. */
const FULL_PAGE = 10

/** Answers with a page of the chosen jobs, or with all if the call names no limit. */
export const listing =
  <Details>(
    service: Service<Details>,
    choose: Choice,
    key: string,
    rowOf: (job: Job<Details>, request: ApiRequest) => object,
  ) =>
  (world: World, request: ApiRequest, driver: Driver) => {
    const { params } = request
    const jobs = choose(jobsAskedFor(service, world, params, driver), params)
    const limit = params.limit && Math.min(Number(params.limit), FULL_PAGE)
    return success(pageOf(jobs, { ...params, limit }, key, job => rowOf(job, request)))
  }
