import { within } from '#/base/within'
import { settleClock } from '#/core/store/jobClock'
import type { JobName } from '#/core/store/jobNames'
import { repeatPosition } from '#/platform/locationStream'
import { fillGaps } from './fillGaps'

/** Milliseconds that a driver waits for his position, which does not come while the link is restarted. */
const FOR_POSITION = 8000
/** The same for the server's clock, when his own may have been set, */
const FOR_CLOCK = 3000
/** and for the roads that his path lacks. */
const FOR_ROADS = 5000

/** Before a job ends: the driver may have just come back from another application, kilometres from the last position. */
export async function catchUpPath(job: JobName): Promise<void> {
  await within(FOR_CLOCK, settleClock())
  await within(FOR_POSITION, repeatPosition())
  await within(FOR_ROADS, fillGaps(job, { again: true }))
}
