import { within } from '#/base/within'
import { store } from '#/core/store/store'
import { followUp } from './followUp'

/** Milliseconds. It is short because a rider may be waiting for a driver meanwhile. */
export const LONGEST_CHECK = 4000

/**
 * Finds out whether the driver still has his next job. If it was called off and the message was lost, it would keep him
 * from all other jobs. Resolves when this is known, or after `LONGEST_CHECK`.
 */
export async function checkNextTrip(): Promise<void> {
  const { nextTrip } = store.getState().trip
  if (nextTrip.id !== undefined) await within(LONGEST_CHECK, followUp(nextTrip))
}
