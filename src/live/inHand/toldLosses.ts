import { type JobName, keyOf } from '#/core/store/jobNames'
import { steadyTime } from '#/platform/phoneClock'

/** Milliseconds. The phone may hear of a loss live and by a push message, and find it out by asking, in any order. */
const KNOWN_FOR = 60_000

const knownSince = new Map<string, number>()

/** Whether the driver knows that the job is his no more. Until the server does, its list may name him all the same. */
export const isKnownAsLost = (job: JobName): boolean =>
  steadyTime() - (knownSince.get(keyOf(job)) ?? Number.NEGATIVE_INFINITY) < KNOWN_FOR

/** From now on he knows it. False when he has known it already. */
export function noteKnownLoss(job: JobName): boolean {
  const isNews = job.id === undefined || !isKnownAsLost(job)
  knownSince.set(keyOf(job), steadyTime())
  return isNews
}

/** The job is his all the same, or may become his anew: then its loss is news again. */
export const forgetKnownLoss = (job: JobName): boolean => knownSince.delete(keyOf(job))

/** Of these the driver has only read, in a push message. */
const unheard = new Set<string>()

/** The same for a message that brings no beep: that is still to come from the phone, once it knows that the job was his. */
export function noteReadLoss(job: JobName): boolean {
  const isNews = noteKnownLoss(job)
  if (isNews) unheard.add(keyOf(job))
  return isNews
}

/** True once for each job whose beep is still to come. */
export const takeUnheardLoss = (job: JobName): boolean => unheard.delete(keyOf(job))
