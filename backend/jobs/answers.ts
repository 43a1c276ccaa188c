import type { Driver } from '../core/drivers.ts'
import type { ApiRequest, Reply } from '../core/http.ts'
import { NOTHING_FOUND, refusal, success } from '../core/http.ts'
import type { World } from '../core/World.ts'
import { expectRequest, PAUSE, steer } from './autopilot.ts'
import { jobWithId } from './history.ts'
import type { Job, Service, Stage } from './Job.ts'
import { isOf, isOver, stageOf } from './Job.ts'

const CANCELLED = 2002
const COMPLETED = 2003
const TAKEN = 2004

const taken = refusal('Another driver has taken this trip', TAKEN)

/** The refusals for a job that has ended, by the way in which it has ended. */
export const endings: Partial<Record<Stage, Reply>> = {
  'cancelled by the driver': refusal('You have cancelled this trip', CANCELLED),
  'cancelled by the rider': refusal('The rider has cancelled this trip', CANCELLED),
  'cancelled by an administrator': refusal('This trip has been cancelled', CANCELLED),
  'cancelled by the vendor': refusal('The vendor has cancelled this order', CANCELLED),
  missed: refusal('No driver was found for this trip', CANCELLED),
  completed: refusal('This trip is completed', COMPLETED),
  refused: taken,
}

/** Answers a call about a job. */
export type JobAnswer<Details = unknown> = (
  job: Job<Details>,
  params: ApiRequest['params'],
  world: World,
  request: ApiRequest,
) => Reply

/**
 * Refuses a job of another driver, or one that does not exist. After a restart the back end no longer knows the old
 * jobs, but a phone may still have one.
 */
const foreign = (job?: Job) =>
  job ? refusal('This is the trip of another driver', TAKEN) : refusal('There is no such trip', NOTHING_FOUND)

/** Only answers for a job of this service that belongs to this driver. */
export const forJobOf =
  <Details>(service: Service<Details>, answer: JobAnswer<Details>) =>
  (world: World, request: ApiRequest, driver: Driver): Reply => {
    const { params } = request
    const job = jobWithId(world, service.idParams.map(name => params[name]).find(Boolean))
    if (!job || !isOf(service, job)) return foreign()
    return job.driver === driver ? answer(job, params, world, request) : foreign(job)
  }

/** Answers for any job of this driver. The call names the job in "trip_id". */
export const forAnyJob =
  (answer: JobAnswer) =>
  (world: World, request: ApiRequest, driver: Driver): Reply => {
    const job = jobWithId(world, request.params.trip_id)
    return job?.driver === driver ? answer(job, request.params, world, request) : foreign(job)
  }

export const acknowledge: JobAnswer = job => success(job.service.naming(job))

/**
 * Accepts, refuses or cancels a job, or takes its next step. The reply to an earlier call may have been lost, so a step
 * that is sent again succeeds.
 */
export const takeStep: JobAnswer = (job, params, world) => {
  const { service, driver } = job
  const wanted = Number(params[service.statusParam])
  const done = success({ [service.statusParam]: wanted })
  if (job.status === wanted) return done
  const [from, to] = [stageOf(job), service.stages[wanted]]
  const refused = endings[from]
  if (refused) return refused
  // A driver can still refuse a job that he was given without being asked, until he sets out for it.
  const isGivenBack = job.booking.isAccepted && from === 'accepted' && to === 'refused'
  if (!isGivenBack && (!to || !service.steps[from]?.includes(to)))
    return refusal(`A trip cannot go from ${job.status} to ${wanted}`)
  job.status = wanted
  if (to === 'in progress') job.started ??= Date.now()
  if (isOver(job)) expectRequest(world, driver, PAUSE.answered)
  if (to !== 'refused' || isGivenBack) steer(world, driver)
  return done
}

/**
 * Ends a job. The service works out its price and calls `complete`. If the same job is ended again, nothing is charged
 * again.
 */
export const ending =
  <Details>(end: JobAnswer<Details>): JobAnswer<Details> =>
  (job, ...call) => {
    if (job.takings) return acknowledge(job, ...call)
    return endings[stageOf(job)] ?? (job.started ? end(job, ...call) : refusal('This trip has not begun'))
  }

/** Adds the toll from this parameter, then answers. */
export const addingToll =
  <Details>(amountParam: string, answer: JobAnswer<Details>): JobAnswer<Details> =>
  (job, params, ...call) => {
    const amount = Number(params[amountParam])
    if (!(amount > 0)) return refusal('This is no amount')
    job.tolls.push({ time: Math.floor(Date.now() / 1000), amount })
    return answer(job, params, ...call)
  }

/** Rates the rider. A rating that is sent again does not count twice. */
export const rate: JobAnswer = (job, params, world, request) => {
  if (!job.rating) {
    job.rating = { stars: Number(params.rate), review: String(params.review ?? '') }
    job.booking.rider.stars.push(job.rating.stars)
  }
  expectRequest(world, job.driver, PAUSE.rated)
  return acknowledge(job, params, world, request)
}
