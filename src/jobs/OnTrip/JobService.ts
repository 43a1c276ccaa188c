import type { LocationFix } from '#/base/geo'
import type { Id } from '#/base/ids'
import type { Service } from '#/config/codes/services'
import type { Numeric } from '#/config/codes/TripPricing'
import type { EventListeners } from '#/core/EventBus'
import type { JobNewsName } from '#/core/liveEvents'
import type { RouteName } from '#/core/navigation/RouteParams'
import type { JobRecord } from '#/core/records/job'
import type { JobName } from '#/core/store/jobNames'
import type { JobEnd, JobStep } from '#/net/clients/jobRows'
import type { GiveUp } from '#/net/request/operation'
import type { StringKey } from '#/strings/Strings'
import type { Stop } from './createRoad'
import type { JobScreen } from './jobState'

/** What the control reads of the record of any service. */
export type RunningJob = JobRecord & { price_type?: Numeric }

/** What a step or the end sends beside the usual: the proof of a handover. */
export type StepFields = Pick<JobEnd, 'image_url' | 'notes'>

type Codes = readonly number[]

/** What makes a service's running job its own: plain data and functions, the same for each of its jobs. */
export type JobService<Job extends RunningJob> = {
  type: Service
  /** Of the on-trip screen. */
  route: RouteName
  statusField: 'trip_status' | 'parcel_status' | 'cargo_status'
  /** The live events that take a job from the driver, each with what he is told. */
  cancelEvents: Partial<Record<JobNewsName, StringKey>>
  /** Shows such a notice; a banner when absent. */
  announce?(text: string): void
  /** The codes by which a refusal says that the job is over. The driver's cancellation is a step too. */
  endingCodes: { step(status: number): Codes; end?: Codes }

  /** The screen tells of a lost link, and lets the driver bring it back. */
  followsLink: boolean
  /** The end is not sent without the address of the place. */
  needsAddress?: boolean
  /** The job ends where the button was pressed, not where the driver is once `beforeStep` has answered. */
  endsWherePressed?: boolean

  /** Where the driver is to go next. */
  nextStop(job: Job): Stop
  /** The job has no road to follow: the phone shows the time and the distance that it has measured. */
  isMeasured?(job: Job): boolean
  /** The room around the driver and his next stop. Without it the map is not fitted to them. */
  mapPadding?(): { top?: number; bottom?: number; left?: number; right?: number } | undefined
  /** The question before the driver cancels. */
  cancelQuestion(job: Job): { title: string; message: string; showOtherReason: boolean }

  load(id: Id, onJob: (job: Job) => void, onError: (message?: string, errorCode?: number) => void): void
  /** Sends a new status. It shows why it failed, and a spinner if asked to. */
  step(
    call: { job: Job; status: number; fields: JobStep & StepFields },
    onSuccess: () => void,
    onError: (message: string, errorCode?: number, isUnderMaintenance?: boolean) => void,
    showProgress?: boolean,
  ): GiveUp | undefined
  /** Ends the job on the server. It shows why it failed. */
  end(
    call: { id: Id; job: Job; fields: JobEnd; meterFare?: string; waited: number },
    onSuccess: () => void,
    onError: (errorCode?: number) => void,
  ): GiveUp | undefined
}

export const isAmong = (codes: Codes | undefined, code: number | undefined) =>
  code !== undefined && !!codes?.includes(code)

type Statuses = Pick<JobService<never>, 'statusField'>

export const statusOf = ({ statusField }: Statuses, job: RunningJob) => Number(job[statusField])

export const withStatus = <Job extends RunningJob>(
  { statusField }: Statuses,
  job: Job,
  status: number,
): Job => ({
  ...job,
  [statusField]: status,
})

/** A record that names no status says nothing against the one that is known. */
export const keepStatus = <Job extends RunningJob>(service: Statuses, job: Job, known: number): Job =>
  statusOf(service, job) ? job : withStatus(service, job, known)

/** Where a record comes from: the phone knew it as the screen opened, the server has sent it, or the driver has taken a step. */
export type Cause = 'open' | 'load' | 'step'

/** What a service does on one opening of its screen, beside what the control does for all. */
export type JobHooks<Job extends RunningJob> = {
  /**
   * Comes between the button and a step or the end: cash, proof, a question. It resolves to what is sent with the step,
   * or to nothing for no step. The button is not held meanwhile, so a dismissed dialog may leave it unresolved. What takes time
   * or may fail once he has confirmed the step begins with `onConfirmed`.
   */
  beforeStep?(
    status: number,
    known: { job: Job; isMetered: boolean; onConfirmed: () => void },
  ): Promise<StepFields | undefined>
  /** Changes a record before it is kept and shown, be it loaded or moved on by a step. */
  adapt?(job: Job): Job
  /** A record is kept and shown. */
  onApplied?(job: Job, cause: Cause): void
  onPosition?(fix: LocationFix): void
  /** The job is over, or its screen closes. */
  onStop?(): void
  /** Heard on the event bus while the screen is open. */
  listeners?: EventListeners
}

/** What the parts of a job's control share. */
export type OpenJob<Job extends RunningJob> = {
  name: JobName
  service: JobService<Job>
  screen: JobScreen<Job>
  hooks: JobHooks<Job>
}
