import { type Coordinates, isKnownPlace, metresBetween } from '#/base/geo'
import { isSameId } from '#/base/ids'
import { EventBus } from '#/core/EventBus'
import type { JobRecord } from '#/core/records/job'
import { store } from '#/core/store/store'
import type { CurrentTrip } from '#/core/store/TripSlice'
import type { GiveUp } from '#/net/request/operation'
import { createTurn } from '#/platform/reachability'

/** Metres, where the company sets no radius. */
const USUAL_RADIUS = 200

/**
 * Whether the driver has come to a place of his job. Where the server does not know the place, nobody but him can tell:
 * then it must not keep him from going on.
 */
export const isNear = (position: Coordinates, place: Coordinates | undefined, radius?: number): boolean =>
  !isKnownPlace(place) || metresBetween(position, place) <= (radius || USUAL_RADIUS)

/** Of a job that has just been accepted the phone may know no more than its id. */
export const isRead = (job: JobRecord): boolean => Object.keys(job).length > 1

/** Whether a job is still the one in hand, and as far as it was. Answers may come long after the question. */
export function isStillAt({ id, type, status }: CurrentTrip): boolean {
  const now = store.getState().trip.currentTrip
  return isSameId(now.id, id) && now.type === type && (status === undefined || now.status === status)
}

type OnFailure = (message?: string, errorCode?: number) => void

/** The job of which the server was told last that the driver is near, how far it was, and in which session. */
let told: CurrentTrip & { token?: string } = {}
let turn = createTurn()
let giveUp: GiveUp | undefined

/** Tells the server that the driver has come near, however many positions say so. Each failure shows. */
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
  const onFailure: OnFailure = (_message, errorCode) => {
    fail()
    if (errorCode !== undefined) onRefused(errorCode)
  }
  giveUp = tell(() => {
    succeed()
    onTold()
  }, onFailure)
}

/**
 * The driver goes on with the job in hand by himself. That he is near would reach the server too late then, and he would
 * read of its refusal. Returns the function for a step that fails: the phone may tell it again.
 */
export function goOnByHand(): () => void {
  const { trip, session } = store.getState()
  giveUp?.()
  told = { ...trip.currentTrip, token: session.token }
  turn = createTurn()
  turn.take()
  return turn.fail
}

/** The server may refuse a step because of what the phone has not heard of the job. */
export const rereadJob = () => EventBus.post('catch_up', {})
