import { setSessionField, setTripField, store } from '#/core/store/store'
import type { NewTripRequest } from '#/core/store/TripSlice'
import { REQUEST_SOUND, RequestSoundPlayer } from '#/live/notifications/RequestSoundPlayer'
import { phoneTime } from '#/platform/phoneClock'

/** From now on the driver's time to answer runs. */
export function noteArrivalOfJob(): void {
  store.dispatch(setTripField('newTripTimestamp', phoneTime()))
}

/** Rings, and keeps the job for its screen: the application may start anew before the driver answers. */
export function ringForJob(request: NewTripRequest, message: string): void {
  RequestSoundPlayer.playSound(REQUEST_SOUND, message)
  store.dispatch(setTripField('newTripRequest', request))
}

/** A driver who gets a trip has left the queue; the server knows. */
export function leaveQueue(): void {
  store.dispatch(setSessionField('queue_id', 0))
  store.dispatch(setSessionField('is_in_queue', false))
  store.dispatch(setSessionField('queue_title', ''))
}
