import { type Coordinates, isKnownPlace, type LocationFix, metresBetween } from '#/base/geo'
import { isSameId } from '#/base/ids'
import { EventBus } from '#/core/EventBus'
import type { JobRecord } from '#/core/records/job'
import { isSameJob, type JobName } from '#/core/store/jobNames'
import { store } from '#/core/store/store'
import type { CurrentTrip } from '#/core/store/TripSlice'
import type { GiveUp } from '#/net/request/operation'
import { steadyTime } from '#/platform/phoneClock'
import { createTurn } from '#/platform/reachability'
import { onReturn } from '#/platform/sleep'
import { isVague } from './lengthenRoad'

/** The radius in metres if the company has set none. */
const USUAL_RADIUS = 200

/**
 * Milliseconds without a good position after which a vague one counts as far as it may be wrong. A short tunnel is driven
 * faster.
 */
const LONGEST_TUNNEL = 30_000

/** The `steadyTime` of the last good position. When the driver comes back to the page, its search begins anew. */
let lastGood = steadyTime()
const noteGood = () => {
  lastGood = steadyTime()
}
onReturn(noteGood)

/** To be called with each position, also without a job. */
export const noteQuality = (fix: LocationFix): void => {
  if (!isVague(fix)) noteGood()
}

/**
 * Whether the driver is near a place of his job. Returns true if the server has not told where the place is, because the
 * driver must be able to go on with the job all the same. The same holds in a garage, where the phone hardly knows where
 * it is.
 */
export function isNear(fix: LocationFix, place: Coordinates | undefined, radius?: number): boolean {
  const error = steadyTime() - lastGood >= LONGEST_TUNNEL ? (fix.accuracy ?? 0) : 0
  return !isKnownPlace(place) || metresBetween(fix, place) <= (radius || USUAL_RADIUS) + error
}

/** Whether the phone has read the job's record. After an accept, it may only know the id at first. */
export const hasRecord = (job: JobRecord): boolean => Object.keys(job).length > 1

/**
 * Whether this is still the running job, with the same status. Check it when an answer comes, because that may take
 * long.
 */
export function isStillAt({ id, type, status }: CurrentTrip): boolean {
  const now = store.getState().trip.currentTrip
  return isSameId(now.id, id) && now.type === type && (status === undefined || now.status === status)
}

type OnFailure = (message?: string, errorCode?: number) => void

/** The last job for which the server was told that the driver is near, with its status then and the session. */
let told: CurrentTrip & { token?: string } = {}
let turn = createTurn()
let giveUp: GiveUp | undefined

/**
 * Tells the server once that the driver has come near, however many positions say so. After a failure there is a pause
 * before the next try, because the driver sees each failure.
 */
export function tellOnce(
  { id, type, status }: CurrentTrip,
  tell: (onTold: () => void, onFailure: OnFailure) => GiveUp | undefined,
  onTold: () => void,
  onRefused: (errorCode: number) => void,
): void {
  const { token } = store.getState().session
  const isSame = told.type === type && told.status === status && told.token === token
  if (!isSame || !isSameId(told.id, id)) turn = createTurn()
  told = { id, type, status, token }
  const { take, succeed, fail } = turn
  if (!take()) return
  let end: GiveUp | undefined
  const onFailure: OnFailure = (_message, errorCode) => {
    fail()
    if (errorCode !== undefined) onRefused(errorCode)
    // The driver has pressed nothing, so a missing answer needs no words.
    else end?.()
  }
  end = tell(() => {
    succeed()
    onTold()
  }, onFailure)
  giveUp = end
}

/**
 * Call this when the driver takes the next step of this job himself. The phone then no longer tells the server
 * that he is near: that would come too late, and he would read that the server has refused it. Returns a function to
 * call if the driver's step fails. A moment after that, the phone may tell the server again: the server may have taken the
 * step although its reply was lost, so the job is read first.
 */
export function goOnByHand(job: JobName): () => void {
  const { trip, session } = store.getState()
  // While its photo was sent he may have gone on with another job, and may be near the place of that.
  if (!isSameJob(job, trip.currentTrip)) return () => {}
  giveUp?.()
  told = { ...trip.currentTrip, token: session.token }
  turn = createTurn()
  const { take, fail } = turn
  take()
  return () => fail(steadyTime())
}

/** Has the job read anew. If the server refuses a step, the job may have changed without the phone knowing. */
export const rereadJob = () => EventBus.post('catch_up', {})
