import { type Coordinates, isInPolygon } from '#/base/geo'
import { type Id, isSameId } from '#/base/ids'
import { TRIP_TYPE_NORMAL } from '#/config/codes/Constants'
import type { Numeric } from '#/config/codes/TripPricing'
import type { QueueArea } from '#/core/store/SessionRecord'
import { setSessionField, store } from '#/core/store/store'
import { DashboardApi, ownQueuePlace } from '#/net/clients/DashboardApi'
import { DriverProfileApi } from '#/net/clients/DriverProfileApi'
import { steadyTime } from '#/platform/phoneClock'
import { tryLater } from '#/platform/reachability'
import { isOnTrip } from '#/rules/isOnTrip'

/** The driver stands in no queue. */
export function clearQueue(): void {
  store.dispatch(setSessionField('queue_id', 0))
  store.dispatch(setSessionField('queue_no', 0))
  store.dispatch(setSessionField('is_in_queue', false))
  store.dispatch(setSessionField('queue_title', ''))
  store.dispatch(setSessionField('left_queue_id', undefined))
}

/** He has left this one himself, and does not want to be put in again while he stays where he is. */
export function stayOutOf(queue: Id | undefined): void {
  clearQueue()
  store.dispatch(setSessionField('left_queue_id', queue))
}

/** Those that the server has not answered yet. A session that ends gets no answer to its own. */
const questions = new Set<{ token: string }>()

/** Until there is an answer, what else the server says of his place may be about the one before. */
export const isAsking = () => [...questions].some(({ token }) => token === store.getState().session.token)

/** Milliseconds. Each failure shows, and the next position is there a moment later. */
const BEFORE_RETRY = 30_000

/** Returns the functions that note the answer, and that there was none or a refusal. */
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

/** Takes the driver out of a pickup queue, as a rule of that in which he stands. */
export function leaveFromQueue(noteLeft = clearQueue, queue = store.getState().session.queue_id): void {
  const place = { ...ownQueuePlace(), queue_id: queue }
  const { noteAnswer, noteFailure } = noteQuestion()
  function onSuccess(): void {
    noteAnswer()
    const { is_in_queue, queue_id } = store.getState().session
    // He may have entered the next queue meanwhile.
    if (!is_in_queue || isSameId(queue_id, queue)) noteLeft()
  }
  DashboardApi.leaveInQueueAPI(place, onSuccess, noteFailure)
}

/** A queue that takes every vehicle type has this one. */
const ANY_VEHICLE = -1

async function enter({ queue_id, title, vehicle_type_id }: QueueArea): Promise<void> {
  const { noteAnswer, noteFailure } = noteQuestion()
  const vehicleType = isSameId(vehicle_type_id, ANY_VEHICLE)
    ? ANY_VEHICLE
    : await DriverProfileApi.getAssignedVehicleTypeId(TRIP_TYPE_NORMAL).catch(() => null)
  // Nobody could tell it.
  if (vehicleType === null) return noteFailure()
  const noteEntered = (data: { sequance_number: Numeric } | undefined) => {
    noteAnswer()
    // A driver who went offline while the reply was on its way stands in no queue.
    if (!data || !store.getState().session.isOnline) return
    store.dispatch(setSessionField('is_in_queue', true))
    store.dispatch(setSessionField('queue_id', queue_id))
    store.dispatch(setSessionField('queue_no', Number(data.sequance_number)))
    store.dispatch(setSessionField('queue_vehicle_type', vehicleType))
    store.dispatch(setSessionField('queue_title', title))
    // He has pressed to leave it while he was being put in.
    if (isSameId(store.getState().session.left_queue_id, queue_id)) leaveFromQueue(() => stayOutOf(queue_id))
  }
  DashboardApi.enterInQueueAPI(
    { ...ownQueuePlace(), queue_id, vehicle_type_id: vehicleType },
    noteEntered,
    noteFailure,
  )
}

/** Milliseconds outside its area after which a driver has left a queue. A single position may be wrong. */
const UNTIL_GONE = 30_000

/** The queue outside whose area he is, and since when. */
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
 * Puts an idle taxi driver into the pickup queue whose area he enters, and takes him out of the one that he leaves. On a
 * slow network the next position comes before the answer, and must not have him join twice.
 */
export function checkQueueGeofence(places: readonly Coordinates[]): void {
  const { queueList, is_in_queue, queue_id, left_queue_id, HomeArray } = store.getState().session
  if (!queueList) return
  const areas = queueList.filter(({ geofence }) => geofence?.length > 0)
  // Whoever has left a queue himself wants to stand in no other at the same place either.
  const own = areas.find(area => isSameId(area.queue_id, is_in_queue ? queue_id : left_queue_id))
  if (!own) outside = undefined
  const isFree = !own || isGoneFrom(own, places)
  // Also with a rider aboard he may drive out of its area.
  if (left_queue_id !== undefined && isFree) store.dispatch(setSessionField('left_queue_id', undefined))
  if (isOnTrip() || isAsking()) return

  // The areas stay known to a driver who has gone on to other services.
  const isTaxi = HomeArray.some(({ service_type_id }) => service_type_id === TRIP_TYPE_NORMAL)
  if (isTaxi && !isFree) return
  if (is_in_queue && own) leaveFromQueue()
  const entered = isTaxi && areas.find(area => isIn(area, places))
  if (entered) enter(entered)
}
