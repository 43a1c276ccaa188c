import type { NewTripRequest } from '#/core/store/TripSlice'
import { keepRequest } from '#/live/inHand/keptRequests'
import { noteOffered } from '#/live/inHand/lastWord'
import type { News } from '#/live/notifications/notices'
import { REQUEST_SOUND, RequestSoundPlayer } from '#/live/notifications/RequestSoundPlayer'

/** Rings for a request or reminder, and keeps it, so that its popup opens again if the page is reloaded. */
export function ringForJob(request: NewTripRequest, news: News): void {
  RequestSoundPlayer.playSound(REQUEST_SOUND, news)
  keepRequest(request)
  noteOffered(request)
}
