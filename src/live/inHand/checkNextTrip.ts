import { within } from '#/base/within'
import { store } from '#/core/store/store'
import { dropJob } from './heldJobs'
import { askStanding } from './ownRecord'
import { tellLoss } from './tellLoss'

/** Milliseconds. Somebody may be waiting for a driver meanwhile. */
export const LONGEST_CHECK = 4000

/**
 * Reads the job that waits behind the running one. It may have been called off without a word, and would keep the driver
 * from any other. Settles once that is known, or cannot be known soon.
 */
export async function checkNextTrip(): Promise<void> {
  const { id, type } = store.getState().trip.nextTrip
  if (id === undefined) return
  const check = askStanding({ id, type }).then(standing => {
    if (!standing || standing.isHis) return
    if (standing.isLost) tellLoss({ id, type })
    dropJob({ id, type })
  })
  await within(LONGEST_CHECK, check)
}
