import { type JobName, keyOf } from '#/core/store/jobNames'
import { steadyTime } from '#/platform/phoneClock'

/** Milliseconds. The phone may hear of a loss live and by a push message, and find it out by asking, in any order. */
const KNOWN_FOR = 60_000

const knownSince = new Map<string, number>()

/** From now on the driver knows that the job is his no more. False when he has known it already. */
export function noteKnownLoss(job: JobName): boolean {
  const now = steadyTime()
  const last = knownSince.get(keyOf(job)) ?? Number.NEGATIVE_INFINITY
  knownSince.set(keyOf(job), now)
  return job.id === undefined || now - last >= KNOWN_FOR
}
