import type { TripRecord } from '#/core/records/taxi'
import { setTripField, store } from '#/core/store/store'
import type { WaitingTimerEntry } from '#/core/store/TripSlice'
import { sendMessageOverMqtt } from '#/live/channel/peerMessages'

const WAITING_EVENT = 'onWaitingTimer'

export const unixNow = (): number => Math.floor(Date.now() / 1000)

/** Since the driver has reached the pickup. */
export function secondsAtPickup(): number {
  const { arrivedTimeStamp } = store.getState().trip
  return arrivedTimeStamp ? Math.max(unixNow() - arrivedTimeStamp, 0) : 0
}

const periods = (): WaitingTimerEntry[] => store.getState().trip.waitingTimers ?? []

const isRunning = ({ end }: WaitingTimerEntry) => end === undefined

export const hasWaited = (): boolean => periods().length > 0

/** Whether the driver waits at the moment, so that the rider pays for it; with a status, since the trip had that one. */
export const isWaiting = (status?: number): boolean =>
  periods().some(period => isRunning(period) && (status === undefined || period.trip_status === status))

/** All that he has waited while the trip was in a status, up to now. */
export const secondsWaited = (status: number | undefined): number =>
  periods()
    .filter(({ trip_status }) => trip_status === status)
    .reduce((sum, { start, end = unixNow() }) => sum + end - start, 0)

/** Sends the rider all periods, so that he sees what he will be charged for. */
export function tellRiderOfWaiting({ id, user_id }: TripRecord): void {
  if (id === undefined || !user_id || !hasWaited()) return
  sendMessageOverMqtt(WAITING_EVENT, id, user_id, JSON.stringify(periods()))
}

/** Ends the running period, or begins one. */
export function startStopWaiting(trip: TripRecord): void {
  const now = unixNow()
  const next = isWaiting()
    ? periods().map(period => (isRunning(period) ? { ...period, end: now } : period))
    : [...periods(), { trip_status: Number(trip.trip_status), start: now }]
  store.dispatch(setTripField('waitingTimers', next))
  tellRiderOfWaiting(trip)
}
