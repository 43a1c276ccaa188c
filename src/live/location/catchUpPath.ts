import { within } from '#/base/within'
import { settleClock } from '#/core/store/jobClock'
import type { JobName } from '#/core/store/jobNames'
import { repeatPosition } from '#/platform/locationStream'
import { fillGaps } from './fillGaps'

/** Milliseconds to wait for the driver's position. It does not come while the live link is being restarted. */
const FOR_POSITION = 8000
/** Milliseconds to wait for the server's time, in case the phone's clock was set. */
const FOR_CLOCK = 3000
/** Milliseconds to wait for the roads that are missing in the path. */
const FOR_ROADS = 5000

/**
 * Completes the path before a job is ended. The driver may have just come back from another application, kilometres
 * away from the last recorded position.
 */
export async function catchUpPath(job: JobName): Promise<void> {
  await within(FOR_CLOCK, settleClock())
  await within(FOR_POSITION, repeatPosition())
  await within(FOR_ROADS, fillGaps(job, { again: true }))
}
