import type { Id } from '#/base/ids'
import { TRIP_TYPE_NORMAL } from '#/config/codes/Constants'
import { isSameJob, type JobName, keyOf } from '#/core/store/jobNames'
import type { CurrentTrip } from '#/core/store/TripSlice'
import { steadyTime } from '#/platform/phoneClock'
import { acceptedRequests, keepAccept } from './keptRequests'

// The last word on whose a job is, for each job that this page has heard of. These rules hold:
//
// - A newer word replaces the older one, and with it what the driver knew of an earlier loss.
// - The reply to an accept counts only while the driver still asks for the job. So a late reply never revives a job that
//   was called off meanwhile.
// - What the server refuses him leaves no word: he may still be given the job, and that is news then.
// - A job that he has parted with is his again only once its own record says so (`askIfGivenBack`): for a while the server
//   may still name it without knowing better.
//
// An accept of a request is kept in the store as well, for the next page to ask what has become of it.

type Word =
  /** The driver has accepted the job, and the server has not told yet whether it is his. */
  | 'asked'
  | 'his'
  /** He had it, or was to have it, and somebody has taken it or it is over. */
  | 'gone'
  /** Nobody has said anything that still counts. */
  | 'none'

type Entry = {
  word?: Word
  /** When that was said. */
  since?: number
  /** What he has asked for is for later, or joins a list: it fills no hands. */
  isForLater?: boolean
  /** When the driver learnt that the job is his no more. He may know it before the server has agreed. */
  lossKnownSince?: number
  /** The driver has only read of the loss, in a push message: the beep is still to come. */
  isLossSilent?: boolean
  /** The driver knows the job by this number. */
  number?: Id
}

const entries = new Map<string, Entry & { job: JobName }>()

const entryOf = (job: JobName): Entry => entries.get(keyOf(job)) ?? {}

const change = (job: JobName, changed: Entry): void =>
  void entries.set(keyOf(job), { ...entryOf(job), ...changed, job: { id: job.id, type: job.type } })

const isWithin = (milliseconds: number, since = Number.NEGATIVE_INFINITY) =>
  steadyTime() - since < milliseconds

const listeners = new Set<(job: JobName, word: Word) => void>()

/** Tells of each word from now on. */
export const followWords = (listener: (job: JobName, word: Word) => void): void =>
  void listeners.add(listener)

function say(job: JobName, word: Word, more?: Entry): void {
  change(job, { word, since: steadyTime(), isForLater: false, ...more })
  for (const listener of [...listeners]) listener(job, word)
}

/** Resolves as soon as this holds, whatever is said of the jobs until then. */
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

/** Milliseconds for which a server may still name a job with which the driver has parted. From then on that is news. */
const FADING = 60_000

/** Whose the job is, as far as the phone knows. */
export function wordOn(job: JobName): Word {
  const { word, since } = entryOf(job)
  if (word === 'gone' && !isWithin(FADING, since)) return 'none'
  // An earlier page has asked for it.
  return word ?? (acceptedRequests().some(({ request }) => isSameJob(request, job)) ? 'asked' : 'none')
}

/** Whether the phone knows how it stands with this job, so that the server says nothing new when it names the job. */
export const isKnown = (job: JobName): boolean => wordOn(job) !== 'none'

// Asked for

/** A trip that the driver has begun without a request. Its start got no reply, so the phone does not know its id yet. */
export const STREET_PICKUP: JobName = { type: TRIP_TYPE_NORMAL }

export type Wish = { isForLater?: boolean; number?: Id }

/** The driver accepts the job: until the server has answered, he may have it. */
export function askFor(job: CurrentTrip, { isForLater, number = entryOf(job).number }: Wish = {}): void {
  say(job, 'asked', { isForLater, number, lossKnownSince: undefined })
  keepAccept(job, isForLater)
}

export const isAskedFor = (job: JobName): boolean => wordOn(job) === 'asked'

/** The jobs that the driver has accepted and that the server has yet to answer, the earliest accept first. */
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
 * The server has told what has become of the driver's accept. False when that counts no more. That the job is his the phone
 * may have learnt by another way before.
 */
export function hearAnswer(job: JobName, isHis: boolean): boolean {
  const word = wordOn(job)
  if (word === 'asked') say(job, isHis ? 'his' : 'none')
  return word === 'asked' || (word === 'his' && isHis)
}

// His

/** The job is the driver's, by whatever way it came to him. */
export const noteHis = (job: JobName): void => say(job, 'his', { lossKnownSince: undefined })

/** Milliseconds for which a server may still show a job as offered that it has given to the driver. */
const SETTLING = 10_000

/** Whether the job has only just become the driver's: an older record of it may still show it as offered. */
export const isNewlyHis = (job: JobName): boolean =>
  wordOn(job) === 'his' && isWithin(SETTLING, entryOf(job).since)

// Gone

/** The driver has parted with the job: it is over, or somebody else has it. He may yet be told so, by its number. */
export const noteGone = (job: JobName, number: Id | undefined): void => say(job, 'gone', { number })

export const isGone = (job: JobName): boolean => wordOn(job) === 'gone'

/** For how many milliseconds the job has been gone. */
export const goneFor = (job: JobName): number => steadyTime() - (entryOf(job).since ?? 0)

/** The server knows that the driver has parted with the job. If it names the job once more, that is news. */
export const forgetGone = (job: JobName): void => {
  if (isGone(job)) say(job, 'none')
}

/** The server names the active job. Unless that one is gone, the server has heard of all that the driver has parted with. */
export function hearActive(active: JobName): void {
  if (!isGone(active)) for (const { job } of [...entries.values()]) forgetGone(job)
}

/** The session has ended, or another driver comes. */
export const forgetWords = (): void => entries.clear()

// What the driver knows

/** The number of a job that the phone has in no list, or has just dropped. */
export const keptNumber = (job: JobName): Id | undefined => entryOf(job).number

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

/** The job is his all the same: its loss is news again. */
export const forgetKnownLoss = (job: JobName): void => change(job, { lossKnownSince: undefined })

/** The job is offered to him anew, whatever became of it before. */
export function noteOffered(job: JobName): void {
  forgetGone(job)
  forgetKnownLoss(job)
}

/** The same as `noteKnownLoss` for a message without a beep. The phone beeps once it knows that the job was the driver's. */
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
