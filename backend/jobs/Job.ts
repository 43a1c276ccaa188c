import type { Driver } from '../core/drivers.ts'
import type { Rider } from '../core/riders.ts'
import type { World } from '../core/World.ts'
import { perWorld } from '../core/World.ts'
import { addressOf } from '../town/places.ts'
import type { Place } from '../town/town.ts'

const RUNNING = ['accepted', 'arriving', 'arrived', 'in progress'] as const

/** How far a job has come, or how it has ended. The services have different numbers for the same stage. */
export type Stage =
  | 'offered'
  | (typeof RUNNING)[number]
  | 'completed'
  | 'refused'
  | 'missed'
  | 'cancelled by the driver'
  | 'cancelled by the rider'
  | 'cancelled by an administrator'
  | 'cancelled by the vendor'

/** The status codes of taxi, rental, parcel and cargo. */
export const rideStages: Record<number, Stage> = {
  1: 'offered',
  2: 'missed',
  3: 'accepted',
  4: 'arriving',
  5: 'in progress',
  6: 'cancelled by the driver',
  7: 'cancelled by the rider',
  8: 'completed',
  9: 'arrived',
  11: 'refused',
  12: 'cancelled by an administrator',
}

/** The steps that a driver can take from each stage. A separate call completes the job. */
export const usualSteps: Partial<Record<Stage, Stage[]>> = {
  offered: ['accepted', 'refused'],
  accepted: ['arriving', 'arrived', 'cancelled by the driver'],
  arriving: ['arrived', 'cancelled by the driver'],
  arrived: ['in progress', 'cancelled by the driver'],
}

/** Everything in which the jobs of one service differ from others. `Details` is the data that only this service has. */
export type Service<Details = unknown> = {
  type: number
  /** The parameters in which the service's calls name a job. */
  idParams: string[]
  /** The parameter with the wanted status. */
  statusParam: string
  /** The stages by status code. If several codes mean the same stage, the lowest one is used. */
  stages: Record<number, Stage>
  steps: Partial<Record<Stage, Stage[]>>
  /** Gives the stage of a job if the status code alone does not tell it. */
  ownStageOf?(job: Job<Details>): Stage | undefined
  /** The names of the live events. `broadcast` announces a job in the list of open ones. */
  events: { request: string; cancelledByRider: string; cancelledByAdmin: string; broadcast?: string }
  /** The fields that name the job in the body of a live message. */
  naming(job: Job<Details>): object
  /** The request in the form in which it goes to the driver's inbox. */
  requestOf(job: Job<Details>): object
  /** The places to which the car must go, if that is not the usual way, as when a parcel is taken back. */
  detour?(job: Job<Details>): Place[] | undefined
  /** If the autopilot is on, does the part of others in an accepted job, such as that of the vendor who cooks. */
  assist?(world: World, job: Job<Details>): void
}

export const payments = {
  cash: { payment_mode: 1, hasWallet: false },
  card: { payment_mode: 2, hasWallet: false },
  wallet: { payment_mode: 3, hasWallet: true },
  'cash and wallet': { payment_mode: 1, hasWallet: true },
}

export type Stop = Place & { name?: string }

/** What a customer orders, whatever the service. */
export type Booking = {
  rider: Rider
  payment: keyof typeof payments
  pickup: Stop
  stops: Stop[]
  dropoff: Stop
  notes: string
  isScheduled: boolean
  /** How many minutes ahead a scheduled job is. Half an hour if this is missing. */
  minutesAhead?: number
  /** The job waits in the list of open jobs: it does not run out, and no driver counts as busy because of it. */
  isBroadcast: boolean
  /** An operator has accepted the job for the driver. */
  isAccepted: boolean
  /** The driver gets no message about the job. */
  isUntold?: boolean
  /** How many seconds the driver has to answer. */
  timeOut: number
  /** The customer gives this once the job is over. */
  tip: number
}

/** The money and the figures of a completed job. */
export type Takings = {
  /** In milliseconds since 1970. */
  time: number
  amount: number
  payment_mode: number
  /** The part of the amount that the rider's wallet has paid. */
  byWallet: number
  /** In the company's unit. */
  distance: number
  minutes: number
}

export type Job<Details = unknown> = {
  /** Unique in the world, for the jobs of all services together. */
  id: number
  service: Service<Details>
  driver: Driver
  booking: Booking
  details: Details
  /** The service's own status code. */
  status: number
  /** `offered`, `due` and `started` are in milliseconds since 1970. */
  offered: number
  /** When the rider wants to be picked up. */
  due: number
  started?: number
  /** For a scheduled job: the driver has confirmed it after its reminder. */
  isConfirmed?: boolean
  /** The times are in Unix seconds. */
  tolls: { time: number; amount: number }[]
  /** The way as the driver's phone has reported it. */
  path?: Place[]
  /** The driver's rating of the rider. */
  rating?: { stars: number; review: string }
  takings?: Takings
}

/** All jobs of all services since the world began, the oldest first. */
export const jobsIn = perWorld((): Job[] => [])

/** All jobs for which this driver was asked, the oldest first. */
export const jobsOf = (world: World, driver: Driver): Job[] =>
  jobsIn(world).filter(job => job.driver === driver)

export const isOf = <Details>(service: Service<Details>, job: Job): job is Job<Details> =>
  job.service === service

export function stageOf(job: Job): Stage {
  const { service, status } = job
  const stage = service.ownStageOf?.(job) ?? service.stages[status]
  if (!stage) throw new Error(`Service ${service.type} has no status ${status}`)
  return stage
}

export function statusFor({ stages, type }: Service, stage: Stage): number {
  const [status] = Object.entries(stages).find(([, each]) => each === stage) ?? []
  if (!status) throw new Error(`Service ${type} has no status for "${stage}"`)
  return Number(status)
}

/** The driver's id in the job's record. It is empty if no driver was found. */
export const driverIdOf = (job: Job): number | null => (stageOf(job) === 'missed' ? null : job.driver.user.id)

const isUnderWay = (job: Job) => RUNNING.some(stage => stage === stageOf(job))

export const isOver = (job: Job): boolean => stageOf(job) !== 'offered' && !isUnderWay(job)

/**
 * Whether this is a scheduled job in one of these stages. Such a job first waits for its time, and then until the
 * running job is over.
 */
function isWaiting(job: Job, ...stages: Stage[]): boolean {
  return job.booking.isScheduled && stages.includes(stageOf(job))
}

/** The driver's running jobs. The one on which he works now comes first. */
export const runningJobs = (world: World, driver: Driver): Job[] =>
  jobsOf(world, driver)
    .filter(job => isUnderWay(job) && (job.isConfirmed || !isWaiting(job, 'accepted')))
    .sort(
      (one, other) =>
        Number(isWaiting(one, 'accepted', 'arriving')) - Number(isWaiting(other, 'accepted', 'arriving')),
    )

/** Whether the driver has a request to answer, or a job. */
export const isBusy = (world: World, driver: Driver): boolean =>
  runningJobs(world, driver).length > 0 ||
  jobsOf(world, driver).some(job => stageOf(job) === 'offered' && !job.booking.isBroadcast)

/** The places to which the job leads next. Empty while the car must stay where it is. */
export function stopsAhead(job: Job): Place[] {
  const { pickup, stops, dropoff } = job.booking
  const stage = stageOf(job)
  if (stage === 'arrived') return []
  return job.service.detour?.(job) ?? (stage === 'in progress' ? [...stops, dropoff] : [pickup])
}

/** How the job is paid, in the form that the records of all services use. */
export function paymentOf({ booking: { payment, rider } }: Job) {
  const { payment_mode, hasWallet } = payments[payment]
  return { payment_mode, wallet_id: hasWallet ? 9000 + rider.user.id : '' }
}

export const addressAt = (stop: Stop): string =>
  [stop.name, addressOf(stop) ?? 'out of town'].filter(Boolean).join(', ')

export const locationOf = (stop: Stop) => ({
  latitude: stop.latitude,
  longitude: stop.longitude,
  address: addressAt(stop),
})
