import { setSessionField, store } from '#/core/store/store'
import type { NewTripRequest } from '#/core/store/TripSlice'
import { keepRequest } from '#/live/inHand/keptRequests'
import { noteOffered } from '#/live/inHand/lastWord'
import type { News } from '#/live/notifications/notices'
import { REQUEST_SOUND, RequestSoundPlayer } from '#/live/notifications/RequestSoundPlayer'

/** Rings, and keeps the job for its screen: the application may start anew before the driver answers. */
export function ringForJob(request: NewTripRequest, news: News): void {
  RequestSoundPlayer.playSound(REQUEST_SOUND, news)
  keepRequest(request)
  noteOffered(request)
}

/** A driver who gets a trip has left the queue; the server knows. */
export function leaveQueue(): void {
  store.dispatch(setSessionField('queue_id', 0))
  store.dispatch(setSessionField('is_in_queue', false))
  store.dispatch(setSessionField('queue_title', ''))
}
