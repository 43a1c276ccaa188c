import { A_MOMENT } from '#/base/within'
import { EventBus } from '#/core/EventBus'
import { store } from '#/core/store/store'
import { repeatOnline } from '#/live/channel/goOnlineForWork'
import { sendAnswers } from './answerBooking'
import { checkNextTrip } from './checkNextTrip'
import { compareNotes } from './compareNotes'

let delay: ReturnType<typeof setTimeout> | undefined

/**
 * Any live message may be lost, and a driver who has refused notifications gets no push message at all. So what they
 * tell is asked for as well: when the link comes up, when the application comes back to the front, when a job has gone to
 * another driver, and when a cancellation does not say of which job.
 */
export function catchUp(): void {
  clearTimeout(delay)
  EventBus.post('catch_up', {})
  repeatOnline()
  sendAnswers()
  checkNextTrip()
  compareNotes()
}

/** The same for old news, which come several at a time and mostly with a new link. */
export function catchUpSoon(): void {
  clearTimeout(delay)
  delay = setTimeout(() => store.getState().session.isOnline && catchUp(), A_MOMENT)
}
