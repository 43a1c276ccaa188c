/*
 * Empties the session's four queue fields one dispatch after another, so subscribers can see the
 * states between.
 */
import { setSessionField, store } from '#/app/store/store'

/** The driver stands in no queue. */
export function clearQueue(): void {
  store.dispatch(setSessionField('queue_id', 0))
  store.dispatch(setSessionField('queue_no', 0))
  store.dispatch(setSessionField('is_in_queue', false))
  store.dispatch(setSessionField('queue_title', ''))
}
