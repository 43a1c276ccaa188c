import { A_MOMENT } from '#/base/within'
import { EventBus } from '#/core/EventBus'
import { store } from '#/core/store/store'
import { repeatOnline } from '#/live/channel/goOnlineForWork'
import { sendAnswers } from './answerBooking'
import { checkNextTrip } from './checkNextTrip'
import { compareNotes } from './compareNotes'

let delay: ReturnType<typeof setTimeout> | undefined

/**
 * Asks the server for everything that a message could have told. Any live message may be lost, and a driver who has
 * refused notifications gets no push messages at all. Call this when the live link comes up, when the application comes
 * back to the front, when a job was given to another driver, and when a cancellation does not name its job.
 */
export function catchUp(): void {
  clearTimeout(delay)
  EventBus.post('catch_up', {})
  repeatOnline()
  sendAnswers()
  checkNextTrip()
  compareNotes()
}

/**
 * The same a moment later, and only once for several calls. Messages that have waited for the phone come all together,
 * mostly when the link has just come up.
 */
export function catchUpSoon(): void {
  clearTimeout(delay)
  delay = setTimeout(() => store.getState().session.isOnline && catchUp(), A_MOMENT)
}
