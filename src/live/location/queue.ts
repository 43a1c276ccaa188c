import { type Coordinates, isInPolygon } from '#/base/geo'
import { type Id, isSameId } from '#/base/ids'
import { TRIP_TYPE_NORMAL } from '#/config/codes/Constants'
import type { Numeric } from '#/config/codes/TripPricing'
import type { QueueArea } from '#/core/store/SessionRecord'
import { setSessionField, store } from '#/core/store/store'
import { isAtJob } from '#/live/inHand/heldJobs'
import { DashboardApi, ownQueuePlace } from '#/net/clients/DashboardApi'
import { DriverProfileApi } from '#/net/clients/DriverProfileApi'
import { steadyTime } from '#/platform/phoneClock'
import { tryLater } from '#/platform/reachability'

// Only the functions below write what the phone knows of the driver's queue, and the linter refuses any other way.

/**
 * The driver is in no queue, and may be put into any: he has left his queue's area, has no number there any more, is
 * offline, or has just gone online.
 */
export function forgetQueue(): void {
  store.dispatch(setSessionField('queue_id', 0))
  store.dispatch(setSessionField('queue_no', 0))
  store.dispatch(setSessionField('is_in_queue', false))
  store.dispatch(setSessionField('queue_title', ''))
  store.dispatch(setSessionField('left_queue_id', undefined))
}

/** The driver has left this queue himself. He is not put into it again as long as he stays in its area. */
export function stayOutOf(queue: Id | undefined): void {
  forgetQueue()
  store.dispatch(setSessionField('left_queue_id', queue))
}

/**
 * A request or reminder takes the driver out of his queue. The server knows that already. If he refuses, his next position
 * puts him in again. Until then an open queue screen still shows his number.
 */
export function leaveForRequest(): void {
  store.dispatch(setSessionField('queue_id', 0))
  store.dispatch(setSessionField('is_in_queue', false))
  store.dispatch(setSessionField('queue_title', ''))
}

/** The driver's number in his queue has changed. */
export const keepNumber = (number: number) => store.dispatch(setSessionField('queue_no', number))

/** The server has put the driver into this queue. */
function keepPlace({ queue_id, title }: QueueArea, number: number, vehicleType: Id | undefined): void {
  store.dispatch(setSessionField('is_in_queue', true))
  store.dispatch(setSessionField('queue_id', queue_id))
  store.dispatch(setSessionField('queue_no', number))
  store.dispatch(setSessionField('queue_vehicle_type', vehicleType))
  store.dispatch(setSessionField('queue_title', title))
}

/** Keeps the areas of the company's queues. If the driver's own queue is no longer among them, he leaves it. */
export function keepQueues(queues: QueueArea[]): void {
  store.dispatch(setSessionField('queueList', queues))
  const { is_in_queue, queue_id: own } = store.getState().session
  if (is_in_queue && !queues.some(({ queue_id }) => isSameId(queue_id, own))) leaveFromQueue()
}

/** The requests to enter or leave a queue that have no answer yet. If a session ends, its requests may never get one. */
const questions = new Set<{ token: string }>()

/** Whether such a request is under way. Until it is answered, other news of the driver's queue may be out of date. */
export const isAsking = () => [...questions].some(({ token }) => token === store.getState().session.token)

/**
 * Milliseconds after a failure before the next try. The driver sees each failure, and without this pause the next position
 * would cause another one a moment later.
 */
const BEFORE_RETRY = 30_000

/** Notes that a request is under way. Returns the functions to call when it has succeeded and when it has failed. */
function noteQuestion() {
  const question = { token: store.getState().session.token }
  questions.add(question)
  const noteAnswer = () => {
    questions.delete(question)
  }
  const noteFailure = () => {
    tryLater(noteAnswer, BEFORE_RETRY)
  }
  return { noteAnswer, noteFailure }
}

/** Takes the driver out of a pickup queue. If none is given, that is the one in which he is. */
export function leaveFromQueue(noteLeft = forgetQueue, queue = store.getState().session.queue_id): void {
  const place = { ...ownQueuePlace(), queue_id: queue }
  const { noteAnswer, noteFailure } = noteQuestion()
  function onSuccess(): void {
    noteAnswer()
    const { is_in_queue, queue_id } = store.getState().session
    // The driver may have entered another queue meanwhile.
    if (!is_in_queue || isSameId(queue_id, queue)) noteLeft()
  }
  DashboardApi.leaveInQueueAPI(place, onSuccess, noteFailure)
}

/** The vehicle type of queues that are open to all vehicle types. */
const ANY_VEHICLE = -1

async function enter(queue: QueueArea): Promise<void> {
  const { queue_id, vehicle_type_id } = queue
  const { noteAnswer, noteFailure } = noteQuestion()
  const vehicleType = isSameId(vehicle_type_id, ANY_VEHICLE)
    ? ANY_VEHICLE
    : await DriverProfileApi.getAssignedVehicleTypeId(TRIP_TYPE_NORMAL).catch(() => null)
  // The driver's vehicle type could not be found out.
  if (vehicleType === null) return noteFailure()
  const noteEntered = (data: { sequance_number: Numeric } | undefined) => {
    noteAnswer()
    // If the driver has gone offline while the reply was on its way, he is in no queue.
    if (!data || !store.getState().session.isOnline) return
    keepPlace(queue, Number(data.sequance_number), vehicleType)
    // The driver has pressed to leave the queue before the reply came.
    if (isSameId(store.getState().session.left_queue_id, queue_id)) leaveFromQueue(() => stayOutOf(queue_id))
  }
  DashboardApi.enterInQueueAPI(
    { ...ownQueuePlace(), queue_id, vehicle_type_id: vehicleType },
    noteEntered,
    noteFailure,
  )
}

/** A driver leaves a queue when he was outside its area for so many milliseconds. A single position may be wrong. */
const UNTIL_GONE = 30_000

/** Set while the driver is outside the area of his queue: which queue that is, and the `steadyTime` since when. */
let outside: { queue: Id; since: number } | undefined

const isIn = ({ geofence }: QueueArea, places: readonly Coordinates[]) =>
  places.some(place => isInPolygon(place, geofence))

function isGoneFrom(queue: QueueArea, places: readonly Coordinates[]): boolean {
  const { queue_id } = queue
  if (isIn(queue, places)) outside = undefined
  else if (!isSameId(outside?.queue, queue_id)) outside = { queue: queue_id, since: steadyTime() }
  return !!outside && steadyTime() - outside.since >= UNTIL_GONE
}

/**
 * Puts a taxi driver without a job into the pickup queue of the area that he enters, and takes him out of the queue
 * whose area he leaves. On a slow network, the next position comes before the answer. It must not put him into the
 * queue twice.
 */
export function checkQueueGeofence(places: readonly Coordinates[]): void {
  const { queueList, is_in_queue, queue_id, left_queue_id, HomeArray } = store.getState().session
  if (!queueList) return
  const areas = queueList.filter(({ geofence }) => geofence?.length > 0)
  // If the driver has left a queue himself, he does not want to be put into another one at the same place either.
  const own = areas.find(area => isSameId(area.queue_id, is_in_queue ? queue_id : left_queue_id))
  if (!own) outside = undefined
  const isFree = !own || isGoneFrom(own, places)
  // This also counts if the driver leaves the area with a rider aboard.
  if (left_queue_id !== undefined && isFree) store.dispatch(setSessionField('left_queue_id', undefined))
  if (isAtJob() || isAsking()) return

  // The phone still knows the areas if the driver has changed to other services.
  const isTaxi = HomeArray.some(({ service_type_id }) => service_type_id === TRIP_TYPE_NORMAL)
  if (isTaxi && !isFree) return
  if (is_in_queue && own) leaveFromQueue()
  const entered = isTaxi && areas.find(area => isIn(area, places))
  if (entered) enter(entered)
}
