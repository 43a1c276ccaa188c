import { EventBus } from '#/core/EventBus'
import { repeatOnline } from '#/live/channel/goOnlineForWork'
import { checkNextTrip } from './checkNextTrip'
import { compareNotes } from './compareNotes'

/**
 * Any live message may be lost, and a driver who has refused notifications gets no push message at all. So what they
 * tell is asked for as well: when the link comes up, when the application comes back to the front, and when a job has gone
 * to another driver.
 */
export function catchUp(): void {
  EventBus.post('catch_up', {})
  repeatOnline()
  checkNextTrip()
  compareNotes()
}
