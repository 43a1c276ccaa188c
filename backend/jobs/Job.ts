import type { Driver } from '../core/drivers.ts'
import type { Rider } from '../core/riders.ts'
import type { World } from '../core/World.ts'
import { perWorld } from '../core/World.ts'
import { addressOf } from '../town/places.ts'
import type { Place } from '../town/town.ts'

const RUNNING = ['accepted', 'arriving', 'arrived', 'in progress'] as const

/** How far a job has come, or how it has ended, whatever number its service has for that. */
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

/** The steps that a driver can take, by where the job stands. It is completed by a call of its own. */
export const usualSteps: Partial<Record<Stage, Stage[]>> = {
  offered: ['accepted', 'refused'],
  accepted: ['arriving', 'arrived', 'cancelled by the driver'],
  arriving: ['arrived', 'cancelled by the driver'],
  arrived: ['in progress', 'cancelled by the driver'],
}

/** What sets one service's jobs apart. `Details` is what only this service knows of a job. */
export type Service<Details = unknown> = {
  type: number
  /** The parameters by which its calls name a job. */
  idParams: string[]
  /** The parameter that holds the wanted status. */
  statusParam: string
  /** By status code. Of several codes for one stage the lowest is the usual one. */
  stages: Record<number, Stage>
  steps: Partial<Record<Stage, Stage[]>>
  /** How a job stands where its code alone does not tell. */
  ownStageOf?(job: Job<Details>): Stage | undefined
  /** `broadcast` tells of a job that has come into the list of open ones. */
  events: { request: string; cancelledByRider: string; cancelledByAdmin: string; broadcast?: string }
  /** What names the job in the body of a live message. */
  naming(job: Job<Details>): object
  /** The request as it is written to the driver's inbox. */
  requestOf(job: Job<Details>): object
  /** Where the car is to go when that is not the usual way, as with a parcel that is taken back. */
  detour?(job: Job<Details>): Place[] | undefined
  /** With the autopilot on, others do their part of an accepted job by themselves, as the vendor who cooks. */
  assist?(world: World, job: Job<Details>): void
}

export const payments = {
  cash: { payment_mode: 1, hasWallet: false },
  card: { payment_mode: 2, hasWallet: false },
  wallet: { payment_mode: 3, hasWallet: true },
  'cash and wallet': { payment_mode: 1, hasWallet: true },
}

export type Stop = Place & { name?: string }

/** What a customer of any service asks for. */
export type Booking = {
  rider: Rider
  payment: keyof typeof payments
  pickup: Stop
  stops: Stop[]
  dropoff: Stop
  notes: string
  isScheduled: boolean
  /** How far ahead a scheduled job lies; half an hour when absent. */
  minutesAhead?: number
  /** It waits in a list of open jobs: it does not run out, and keeps no driver busy. */
  isBroadcast: boolean
  /** An operator has said yes for the driver. */
  isAccepted: boolean
  /** No message tells the driver of it. */
  isUntold?: boolean
  /** Seconds that the driver has to answer. */
  timeOut: number
  /** Given on top once the job is over. */
  tip: number
}

/** What a completed job has brought. */
export type Takings = {
  /** Milliseconds since the epoch. */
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
  /** No two jobs of a world share one, whatever their services. */
  id: number
  service: Service<Details>
  driver: Driver
  booking: Booking
  details: Details
  /** In the service's own code. */
  status: number
  /** Milliseconds since the epoch, as are the next two. */
  offered: number
  /** When the rider wants to be fetched. */
  due: number
  started?: number
  /** Of a scheduled job: the driver has answered its reminder with a yes. */
  isConfirmed?: boolean
  /** Their times are Unix seconds. */
  tolls: { time: number; amount: number }[]
  /** The way that the driver's phone has reported. */
  path?: Place[]
  /** What the driver has said of the rider. */
  rating?: { stars: number; review: string }
  takings?: Takings
}

/** All jobs of all services since the world began, the oldest first. */
export const jobsIn = perWorld((): Job[] => [])

/** All that the driver was asked for since then, the oldest first. */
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

/** Whom a job's record names: nobody where no driver was found. */
export const driverIdOf = (job: Job): number | null => (stageOf(job) === 'missed' ? null : job.driver.user.id)

const isUnderWay = (job: Job) => RUNNING.some(stage => stage === stageOf(job))

export const isOver = (job: Job): boolean => stageOf(job) !== 'offered' && !isUnderWay(job)

/** A scheduled job waits for its time, and then behind the job that runs. */
function isWaiting(job: Job, ...stages: Stage[]): boolean {
  return job.booking.isScheduled && stages.includes(stageOf(job))
}

/** The jobs that the driver is on, the one that he does now first. */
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

/** Where the job now leads; nothing while the car is to stay as it is. */
export function stopsAhead(job: Job): Place[] {
  const { pickup, stops, dropoff } = job.booking
  const stage = stageOf(job)
  if (stage === 'arrived') return []
  return job.service.detour?.(job) ?? (stage === 'in progress' ? [...stops, dropoff] : [pickup])
}

/** How the job is paid, as every service's records say it. */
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
