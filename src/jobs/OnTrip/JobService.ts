import type { LocationFix } from '#/base/geo'
import type { Id } from '#/base/ids'
import { type Service, serviceFacts } from '#/config/codes/services'
import type { Numeric } from '#/config/codes/TripPricing'
import type { EventListeners } from '#/core/EventBus'
import type { JobNewsName } from '#/core/liveEvents'
import type { RouteName } from '#/core/navigation/RouteParams'
import type { JobRecord } from '#/core/records/job'
import type { JobName } from '#/core/store/jobNames'
import { statusIn } from '#/live/inHand/standing'
import type { JobEnd, JobStep } from '#/net/clients/jobRows'
import type { GiveUp } from '#/net/request/operation'
import type { StringKey } from '#/strings/Strings'
import type { Stop } from './createRoad'
import type { JobScreen } from './jobState'

/** The fields of a job's record that the control reads, whatever the service. */
export type RunningJob = JobRecord & { price_type?: Numeric }

/** The proof of a handover, which is sent with a step or with the end of the job. */
export type StepFields = Pick<JobEnd, 'image_url' | 'notes'>

type Codes = readonly number[]

/** What sets a service's running jobs apart from others: plain data and functions, the same for each job. */
export type JobService<Job extends RunningJob> = {
  type: Service
  /** The service's on-trip screen. */
  route: RouteName
  /** The live events by which the driver loses the job, each with the text that tells him why. */
  cancelEvents: Partial<Record<JobNewsName, StringKey>>
  /** Shows that text to the driver. Without it a banner does. */
  announce?(text: string): void
  /** The codes with which the server refuses a step or the end of a job that is over. Cancelling is a step, too. */
  endingCodes: { step(status: number): Codes; end?: Codes }

  /** Whether the screen tells the driver that the live link is lost, and lets him reconnect. */
  followsLink: boolean
  /** Whether the end can only be sent with the address of the place. */
  needsAddress?: boolean
  /** The job ends where the button was pressed, not where the driver is once `beforeStep` has answered. */
  endsWherePressed?: boolean

  /** Where the driver is to go next. */
  nextStop(job: Job): Stop
  /** Whether the job has no road to follow. The phone then shows the time and the distance that it has measured. */
  isMeasured?(job: Job): boolean
  /** The free space that the map keeps around the driver and his next stop. Without it the map does not move. */
  mapPadding?(): { top?: number; bottom?: number; left?: number; right?: number } | undefined
  /** The question before the driver cancels. */
  cancelQuestion(job: Job): { title: string; message: string; showOtherReason: boolean }

  load(id: Id, onJob: (job: Job) => void, onError: (message?: string, errorCode?: number) => void): void
  /** Sends a new status. If that fails, it shows why. With `showProgress` it shows a spinner meanwhile. */
  step(
    call: { job: Job; status: number; fields: JobStep & StepFields },
    onSuccess: () => void,
    onError: (message: string, errorCode?: number, isUnderMaintenance?: boolean) => void,
    showProgress?: boolean,
  ): GiveUp | undefined
  /** Ends the job on the server. If that fails, it shows why. */
  end(
    call: { id: Id; job: Job; fields: JobEnd; meterFare?: string; waited: number },
    onSuccess: () => void,
    onError: (errorCode?: number) => void,
  ): GiveUp | undefined
}

export const isAmong = (codes: Codes | undefined, code: number | undefined) =>
  code !== undefined && !!codes?.includes(code)

type Typed = Pick<JobService<never>, 'type'>

export const withStatus = <Job extends RunningJob>({ type }: Typed, job: Job, status: number): Job => ({
  ...job,
  [serviceFacts[type].statusField]: status,
})

/** Returns the record with a status: its own, or else the one that the phone knows. */
export const keepStatus = <Job extends RunningJob>(service: Typed, job: Job, known: number): Job =>
  statusIn(service, job) ? job : withStatus(service, job, known)

/** Where a record comes from: the phone had it at the start, the server has sent it, or the driver took a step. */
export type Cause = 'open' | 'load' | 'step'

/**
 * What a service does while its screen is open, in addition to what the control does for all. The hooks are made anew
 * each time the screen opens.
 */
export type JobHooks<Job extends RunningJob> = {
  /**
   * Runs between the press of the button and the step or the end, to ask for cash, for a proof or whether the driver is
   * sure. It resolves to what is sent with the step, or to nothing if there is to be no step. The button can be pressed
   * again meanwhile, so the promise may stay open when the driver dismisses a dialog. Once he has confirmed the step,
   * call `onConfirmed` before anything that takes time or may fail.
   */
  beforeStep?(
    status: number,
    known: { job: Job; isMetered: boolean; onConfirmed: () => void },
  ): Promise<StepFields | undefined>
  /** Changes each record before it is kept and shown, whether the server has sent it or a step has changed it. */
  adapt?(job: Job): Job
  /** Called when a record has been kept and shown. */
  onApplied?(job: Job, cause: Cause): void
  onPosition?(fix: LocationFix): void
  /** Called when the job is over, and when its screen closes. */
  onStop?(): void
  /** The events of the event bus that the service hears while the screen is open. */
  listeners?: EventListeners
}

/** What the parts of a job's control share. */
export type OpenJob<Job extends RunningJob> = {
  name: JobName
  service: JobService<Job>
  screen: JobScreen<Job>
  hooks: JobHooks<Job>
}
