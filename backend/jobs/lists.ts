import type { Driver } from '../core/drivers.ts'
import type { ApiRequest } from '../core/http.ts'
import { success } from '../core/http.ts'
import type { World } from '../core/World.ts'
import type { Job, Service } from './Job.ts'
import { isOf, isOver, jobsOf, stageOf } from './Job.ts'

type Params = ApiRequest['params']

/** Chooses among the jobs of one service that a driver was ever asked for, which come the oldest first. */
export type Choice = <Details>(jobs: Job<Details>[], params: Params) => Job<Details>[]

/** Those that wait for whoever takes them, the newest first. */
export const openJobs: Choice = jobs =>
  jobs.filter(job => job.booking.isBroadcast && stageOf(job) === 'offered').toReversed()

/** Those that the driver has taken for later and has not picked up yet, the next one first. */
export const scheduledJobs: Choice = jobs =>
  jobs
    .filter(job => job.booking.isScheduled && ['accepted', 'arriving'].includes(stageOf(job)))
    .sort((one, other) => one.due - other.due)

/** Milliseconds since the epoch under which a history lists a job. */
const dateOf = (job: Job) => job.takings?.time ?? job.offered

/** Those that he has done or that were cancelled, between two dates in Unix seconds, the newest first. */
export const pastJobs: Choice = (jobs, { start_date, end_date }) => {
  const [since, until] = [Number(start_date ?? 0), Number(end_date ?? Number.POSITIVE_INFINITY)]
  return jobs
    .filter(job => isOver(job) && !['offered', 'refused'].includes(stageOf(job)))
    .filter(job => dateOf(job) >= since * 1000 && dateOf(job) < (until + 1) * 1000)
    .sort((one, other) => dateOf(other) - dateOf(one))
}

/** Answers with the page that `start` and `limit` name, under this key; without them with the whole list. */
export const listing =
  <Details>(
    service: Service<Details>,
    choose: Choice,
    key: string,
    rowOf: (job: Job<Details>, request: ApiRequest) => object,
  ) =>
  (world: World, request: ApiRequest, driver: Driver) => {
    const { params } = request
    const jobs = choose(
      jobsOf(world, driver).filter((job): job is Job<Details> => isOf(service, job)),
      params,
    )
    const start = Number(params.start ?? 0)
    const end = start + Number(params.limit ?? jobs.length)
    return success({
      [key]: jobs.slice(start, end).map(job => rowOf(job, request)),
      is_last: end >= jobs.length ? 'Y' : 'N',
    })
  }
