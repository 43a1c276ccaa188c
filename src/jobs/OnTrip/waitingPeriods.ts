import { TRIP_TYPE_NORMAL } from '#/config/codes/Constants'
import type { TripRecord } from '#/core/records/taxi'
import type { JobName } from '#/core/store/jobNames'
import { note, notesOf } from '#/core/store/jobNotes'
import type { WaitingTimerEntry } from '#/core/store/TripSlice'
import { sendMessageOverMqtt } from '#/live/channel/peerMessages'
import { phoneTime } from '#/platform/phoneClock'

const WAITING_EVENT = 'onWaitingTimer'

const toSeconds = (milliseconds: number) => Math.floor(milliseconds / 1000)

/** Seconds since 1970. Call it before you read the job's notes, which it corrects if the phone's clock was set. */
export const unixNow = (): number => toSeconds(phoneTime())

const secondsBetween = (start: number, end: number) => Math.max(end - start, 0)

/** The seconds since the driver reached the pickup. */
export function secondsAtPickup(job: JobName): number {
  const now = unixNow()
  const { arrivedTimeStamp = now } = notesOf(job)
  return secondsBetween(arrivedTimeStamp, now)
}

// Only the taxi charges for waiting periods.

type Trip = Pick<TripRecord, 'id'>

const nameOf = ({ id }: Trip): JobName => ({ type: TRIP_TYPE_NORMAL, id })

const periodsOf = (trip: Trip): WaitingTimerEntry[] => notesOf(nameOf(trip)).waitingTimers ?? []

const isRunning = ({ end }: WaitingTimerEntry) => end === undefined

export const hasWaited = (trip: Trip): boolean => periodsOf(trip).length > 0

/** Whether the driver is waiting now, at the rider's cost. With a status: whether he began in that status. */
export const isWaiting = (trip: Trip, status?: number): boolean =>
  periodsOf(trip).some(period => isRunning(period) && (status === undefined || period.trip_status === status))

/** The seconds that the driver has waited up to now while the trip was in this status. */
export function secondsWaited(trip: Trip, status: number | undefined): number {
  const now = unixNow()
  return periodsOf(trip)
    .filter(({ trip_status }) => trip_status === status)
    .reduce((sum, { start, end = now }) => sum + secondsBetween(start, end), 0)
}

/** Sends the rider all periods, so that he sees what he will be charged for. */
export function tellRiderOfWaiting(trip: TripRecord): void {
  const { id, user_id } = trip
  if (id === undefined || !user_id || !hasWaited(trip)) return
  sendMessageOverMqtt(WAITING_EVENT, id, user_id, JSON.stringify(periodsOf(trip)))
}

/** Ends the waiting period that runs, or begins one. */
export function startStopWaiting(trip: TripRecord): void {
  const now = unixNow()
  const periods = periodsOf(trip)
  const waitingTimers = isWaiting(trip)
    ? periods.map(period => (isRunning(period) ? { ...period, end: now } : period))
    : [...periods, { trip_status: Number(trip.trip_status), start: now }]
  note(nameOf(trip), { waitingTimers })
  tellRiderOfWaiting(trip)
}
