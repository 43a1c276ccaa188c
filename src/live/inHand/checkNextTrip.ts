import { within } from '#/base/within'
import { store } from '#/core/store/store'
import { followUp } from './followUp'

/** Milliseconds. Somebody may be waiting for a driver meanwhile. */
export const LONGEST_CHECK = 4000

/**
 * Reads the job that waits behind the running one. It may have been called off without a word, and would keep the driver
 * from any other. Settles once that is known, or cannot be known soon.
 */
export async function checkNextTrip(): Promise<void> {
  const { nextTrip } = store.getState().trip
  if (nextTrip.id !== undefined) await within(LONGEST_CHECK, followUp(nextTrip))
}
