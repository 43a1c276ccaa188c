import type { Id } from '#/base/ids'
import { isSameJob, type JobName, keyOf } from '#/core/store/jobNames'
import type { CurrentTrip } from '#/core/store/TripSlice'
import { steadyTime } from '#/platform/phoneClock'
import { isAcceptInDoubt } from './keptRequests'

// What this page has last heard of each job: whose it is, whether the driver knows that he has lost it, and its number.

type Entry = {
  /** When the server told that the job is the driver's. */
  hisSince?: number
  /** When the driver parted with the job. */
  goneSince?: number
  /** When the driver learnt that the job is his no more. */
  lossKnownSince?: number
  /** The driver has only read of the loss, in a push message: the beep is still to come. */
  isLossSilent?: boolean
  /** The driver knows the job by this number. */
  number?: Id
}

const entries = new Map<string, Entry>()

const entryOf = (job: JobName): Entry => entries.get(keyOf(job)) ?? {}

const change = (job: JobName, changed: Entry): void =>
  void entries.set(keyOf(job), { ...entryOf(job), ...changed })

const isWithin = (milliseconds: number, since = Number.NEGATIVE_INFINITY) =>
  steadyTime() - since < milliseconds

// Whose it is

let asked: CurrentTrip | undefined

/** The job that the driver has accepted while the server's reply is on its way or lost. */
export const askedJob = () => asked

/** The driver has accepted the job. Without an id it is one of which the phone knows no more. */
export function askFor(job: CurrentTrip): void {
  asked = job
  change(job, { goneSince: undefined })
}

/**
 * The server has told how this job stands; without one, which job the driver is on. What it has refused him may still be
 * given to him, and that is news.
 */
export function hearAnswer(job = asked, isRefused = false): void {
  if (!job) return
  change(job, { hisSince: isRefused ? undefined : steadyTime() })
  if (job === asked || isSameJob(asked, job)) asked = undefined
}

/** Milliseconds for which a server may still show a job as offered that it has given to the driver. */
const SETTLING = 10_000

/** Whether the server has only just given the job to the driver: an older record of it may still show it as offered. */
export const isNewlyHis = (job: CurrentTrip): boolean => isWithin(SETTLING, entryOf(job).hisSince)

/** Whether this page has heard before that the job is the driver's, or he has asked for it himself. */
export const isExpected = (job: CurrentTrip): boolean =>
  entryOf(job).hisSince !== undefined || isSameJob(asked, job) || isAcceptInDoubt(job)

/** Milliseconds for which a server may still name a job that is over. From then on its record is read anew. */
const FADING = 60_000

/** The driver has parted with the job: it is over, or somebody else has it. */
export const noteGone = (job: JobName): void => change(job, { goneSince: steadyTime(), hisSince: undefined })

/** The job is the driver's after all. */
export const forgetGone = (job: JobName): void => change(job, { goneSince: undefined })

/** Whether the driver has just parted with the job. The server may not know that yet as it names or lists it. */
export const isGone = (job: CurrentTrip): boolean => isWithin(FADING, entryOf(job).goneSince)

/** The server names the active job. Unless that is gone, both agree, and what it says from then on is news. */
export function hearActive(job: CurrentTrip): void {
  if (isGone(job)) return
  for (const [key, entry] of entries) entries.set(key, { ...entry, goneSince: undefined })
}

/** Another driver comes. */
export function forgetWords(): void {
  asked = undefined
  for (const [key, entry] of entries) entries.set(key, { ...entry, goneSince: undefined })
}

// What the driver knows

/** Milliseconds. The phone may hear of a loss live and by a push message, and find it out by asking, in any order. */
const KNOWN_FOR = 60_000

/** Whether the driver knows that the job is his no more. Until the server does, its list may name him all the same. */
export const isLossKnown = (job: JobName): boolean => isWithin(KNOWN_FOR, entryOf(job).lossKnownSince)

/** From now on the driver knows it. False when he has known it already. */
export function noteKnownLoss(job: JobName): boolean {
  const isNews = job.id === undefined || !isLossKnown(job)
  change(job, { lossKnownSince: steadyTime() })
  return isNews
}

/** The job is his all the same, or may become his anew: then its loss is news again. */
export const forgetKnownLoss = (job: JobName): void => change(job, { lossKnownSince: undefined })

/** The same for a message that brings no beep: that is still to come from the phone, once it knows that the job was his. */
export function noteReadLoss(job: JobName): boolean {
  const isNews = noteKnownLoss(job)
  if (isNews) change(job, { isLossSilent: true })
  return isNews
}

/** True once for each job whose beep is still to come. */
export function takeSilentLoss(job: JobName): boolean {
  const { isLossSilent = false } = entryOf(job)
  change(job, { isLossSilent: false })
  return isLossSilent
}

/** The number of a job that the phone has dropped: the job's screen does so as it is called off, before that is told. */
export const keptNumber = (job: JobName): Id | undefined => entryOf(job).number

export const keepNumber = (job: JobName, number: Id | undefined): void => change(job, { number })
