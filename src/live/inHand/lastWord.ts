import type { Id } from '#/base/ids'
import { TRIP_TYPE_NORMAL } from '#/config/codes/Constants'
import { isSameJob, type JobName, keyOf } from '#/core/store/jobNames'
import type { CurrentTrip } from '#/core/store/TripSlice'
import { steadyTime } from '#/platform/phoneClock'
import { acceptedRequests, keepAccept } from './keptRequests'

// This file remembers whose each job is. For every job that the phone has heard of, it keeps one word:
//
// - 'asked': the driver has accepted the job, and the server has not answered yet.
// - 'his': the job is the driver's.
// - 'gone': the job is over, or the driver has lost it or given it back. An offer that was called off is 'gone' as well.
// - 'none': the phone knows nothing that still counts.
//
// The latest word counts, with these rules:
//
// 1. The server's answer to an accept counts only while the word is 'asked'. If the job was called off in the meantime,
//    a late yes does not bring it back.
// 2. If the server refuses an accept, the word is 'none', not 'gone'. The server may still give the job to the driver, and
//    then he must be told.
// 3. The server may go on naming a job that is 'gone', because it has not heard of that yet. So the phone waits a little,
//    reads the job's own record, and takes the job back only if the record says that it is the driver's
//    (`askIfGivenBack`).
// 4. 'gone' is forgotten when the server has heard of it, after a minute, or when the job is offered anew. If the server
//    names the job after that, the driver has got it anew and is told.
//
// This file also remembers which losses the driver knows of, so that he is told of each only once.
//
// All this lasts until the page ends. Only the accepts of requests are kept in the store as well, so that the phone can
// ask the server after a reload what has become of them.

type Word = 'asked' | 'his' | 'gone' | 'none'

type Entry = {
  word?: Word
  /** The `steadyTime` at which the word was noted. */
  since?: number
  /** The driver has accepted the job for later, so it does not keep him from other jobs. */
  isForLater?: boolean
  /**
   * The `steadyTime` at which the driver learnt that the job is no longer his. If he gives it back, that is before the
   * server has agreed.
   */
  lossKnownSince?: number
  /** The driver has only read of the loss in a push message. The phone has yet to beep. */
  isLossSilent?: boolean
  /** The number by which the driver knows the job. */
  number?: Id
  /** The driver has accepted the job since it was last offered to him. */
  isAccepted?: boolean
}

const entries = new Map<string, Entry & { job: JobName }>()

const entryOf = (job: JobName): Entry => entries.get(keyOf(job)) ?? {}

const change = (job: JobName, changed: Entry): void =>
  void entries.set(keyOf(job), { ...entryOf(job), ...changed, job: { id: job.id, type: job.type } })

const isWithin = (milliseconds: number, since = Number.NEGATIVE_INFINITY) =>
  steadyTime() - since < milliseconds

const listeners = new Set<(job: JobName, word: Word) => void>()

/** From now on, calls the listener whenever a word is noted. */
export const followWords = (listener: (job: JobName, word: Word) => void): void =>
  void listeners.add(listener)

function say(job: JobName, word: Word, more?: Entry): void {
  change(job, { word, since: steadyTime(), isForLater: false, ...more })
  for (const listener of [...listeners]) listener(job, word)
}

/** Resolves as soon as `holds` returns true. It is asked at once, and again whenever a word is noted. */
export const untilSaid = (holds: () => boolean): Promise<void> =>
  new Promise(resolve => {
    function look(): void {
      if (!holds()) return
      listeners.delete(look)
      resolve()
    }
    listeners.add(look)
    look()
  })

/** Milliseconds for which the server may go on naming a job that is gone. If it still does later, that is news. */
const FADING = 60_000

/** The last word on this job. */
export function wordOn(job: JobName): Word {
  const { word, since } = entryOf(job)
  if (word === 'gone' && !isWithin(FADING, since)) return 'none'
  // The driver may have accepted it before the page was reloaded.
  return word ?? (acceptedRequests().some(({ request }) => isSameJob(request, job)) ? 'asked' : 'none')
}

/** Whether there is a word on this job. If so, it is no news when the server names the job. */
export const isKnown = (job: JobName): boolean => wordOn(job) !== 'none'

// Accepted, and no answer yet

/** A trip that the driver has started without a request. Until the start gets a reply, the phone does not know its id. */
export const STREET_PICKUP: JobName = { type: TRIP_TYPE_NORMAL }

export type Wish = { isForLater?: boolean; number?: Id }

/** Notes that the driver accepts the job. Until the server has answered, the job may be his. */
export function askFor(job: CurrentTrip, { isForLater, number = entryOf(job).number }: Wish = {}): void {
  say(job, 'asked', { isForLater, number, lossKnownSince: undefined, isAccepted: true })
  keepAccept(job, isForLater)
}

export const isAskedFor = (job: JobName): boolean => wordOn(job) === 'asked'

/**
 * Whether the driver has accepted the job since it was last offered to him, and since the page has opened. Even if the
 * server did not seem to hear that, it may still act on it.
 */
export const hasAccepted = (job: JobName): boolean => !!entryOf(job).isAccepted

/** The jobs whose accept the server has not answered yet, the earliest accept first. */
export function askedJobs(): (JobName & Pick<Entry, 'isForLater'>)[] {
  const ofEarlierPage = acceptedRequests()
    .filter(({ request }) => entryOf(request).word === undefined)
    .map(({ request: { id, type }, isForLater }) => ({ id, type, isForLater }))
  const ofThisPage = [...entries.values()]
    .filter(({ word }) => word === 'asked')
    .toSorted((one, other) => Number(one.since) - Number(other.since))
    .map(({ job, isForLater }) => ({ ...job, isForLater }))
  return [...ofEarlierPage, ...ofThisPage]
}

/**
 * Notes the server's answer to the driver's accept. Returns false if the answer no longer counts. A yes counts even if
 * the phone already knows that the job is the driver's.
 */
export function hearAnswer(job: JobName, isHis: boolean): boolean {
  const word = wordOn(job)
  if (word === 'asked') say(job, isHis ? 'his' : 'none')
  return word === 'asked' || (word === 'his' && isHis)
}

// His

/** Notes that the job is the driver's, no matter how he got it. */
export const noteHis = (job: JobName): void => say(job, 'his', { lossKnownSince: undefined })

/** Milliseconds for which the server's record of a job may still say "offered" after the driver has got the job. */
const SETTLING = 10_000

/** Whether the driver got the job only just now. A record that says "offered" may be older than that. */
export const isNewlyHis = (job: JobName): boolean =>
  wordOn(job) === 'his' && isWithin(SETTLING, entryOf(job).since)

// Gone

/** Notes that the job is over or no longer the driver's. The number is kept in case he must still be told of it. */
export const noteGone = (job: JobName, number: Id | undefined): void => say(job, 'gone', { number })

export const isGone = (job: JobName): boolean => wordOn(job) === 'gone'

/** For how many milliseconds the job has been gone. */
export const goneFor = (job: JobName): number => steadyTime() - (entryOf(job).since ?? 0)

/** Forgets that the job is gone. If the server names it from now on, that is news. */
export const forgetGone = (job: JobName): void => {
  if (isGone(job)) say(job, 'none')
}

/**
 * The server has named the driver's active job, or none. Unless it names a job that is gone, it knows of all jobs that are
 * gone, and the phone can forget them.
 */
export function hearActive(active: JobName): void {
  if (!isGone(active)) for (const { job } of [...entries.values()]) forgetGone(job)
}

/** Clears everything: the session has ended, or another driver signs in. */
export const forgetWords = (): void => entries.clear()

// What the driver has been told

/** The number of a job that may be in no list, or that the phone has just dropped. */
export const keptNumber = (job: JobName): Id | undefined => entryOf(job).number

/**
 * Milliseconds for which the driver is not told again of the same loss. The phone may learn of it by a live message, by a
 * push message and by asking, in any order.
 */
const KNOWN_FOR = 60_000

/** Whether the driver knows that the job is no longer his. The server's list may still name it as his. */
export const isLossKnown = (job: JobName): boolean => isWithin(KNOWN_FOR, entryOf(job).lossKnownSince)

/**
 * Notes that the driver knows of the loss. Returns false if he knew of it already. If the job has no id, the loss is
 * always news, because it may be another job each time.
 */
export function noteKnownLoss(job: JobName): boolean {
  const isNews = job.id === undefined || !isLossKnown(job)
  change(job, { lossKnownSince: steadyTime() })
  return isNews
}

/** The job is the driver's after all. If he loses it later, he must be told. */
export const forgetKnownLoss = (job: JobName): void => change(job, { lossKnownSince: undefined })

/** The job is offered to the driver anew. What became of it before no longer counts, and he has yet to answer. */
export function noteOffered(job: JobName): void {
  forgetGone(job)
  change(job, { lossKnownSince: undefined, isAccepted: false })
}

/**
 * Like `noteKnownLoss`, for a push message without a beep. The phone beeps once it knows that the job was the driver's.
 */
export function noteReadLoss(job: JobName): boolean {
  const isNews = noteKnownLoss(job)
  if (isNews) change(job, { isLossSilent: true })
  return isNews
}

/** Whether the phone has yet to beep for this loss. Returns true only once, so the caller must beep then. */
export function takeSilentLoss(job: JobName): boolean {
  const { isLossSilent = false } = entryOf(job)
  change(job, { isLossSilent: false })
  return isLossSilent
}
