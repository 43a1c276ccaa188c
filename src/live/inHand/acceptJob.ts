import { within } from '#/base/within'
import { RIDE_ALREADY_ACCEPTED } from '#/config/codes/Constants'
import { type Standing, standingIn } from '#/config/codes/services'
import { type JobName, keyOf } from '#/core/store/jobNames'
import type { CurrentTrip } from '#/core/store/TripSlice'
import { startBackgroundTimer } from '#/platform/backgroundTimer'
import { onceOnline, pauseBefore } from '#/platform/reachability'
import { isPromisedLater, openAccepts } from './heldJobs'
import { askFor, hearAnswer, isAskedFor, untilSaid, type Wish, wordOn } from './lastWord'
import { loseJob } from './parting'
import { askStanding, driverIn, statusIn, type Told } from './standing'

// The driver accepts a job, from a request or from a list. The phone goes on asking until it knows what has become of it.

/** A failure without a code is one without the server's word, and so is any while it is under maintenance. */
export type OnFailure = (message?: string, errorCode?: number, isUnderMaintenance?: boolean) => void

/** Tells the server. */
export type SendAccept = (onAccepted: () => void, onFailure: OnFailure) => void

export type Outcome = {
  standing: Standing
  /** The server's reply was lost, so the phone has found this out by asking. Until then the driver counted on the job. */
  isFoundOut?: boolean
}

/** How often a server that gives no reason may refuse to tell of a job that the driver has accepted. */
const MOST_GUESSES = 5
/** So many questions come soon after each other, as after a dead spot. */
const QUICK_QUESTIONS = 5
/** Milliseconds for which a job that the driver has accepted later waits for the answer to an earlier accept. */
export const LONGEST_TURN = 5000

const pause = (milliseconds: number): Promise<void> =>
  new Promise(resolve => {
    const stop = startBackgroundTimer(milliseconds, () => {
      stop()
      onceOnline(resolve)
    })
  })

type Question = {
  /** Called each time that the server has not told. */
  onSilence?: () => void
  /** Somebody had the job as the driver accepted it. It may be himself, by an accept without a reply: a record must say so. */
  isTaken?: boolean
}

function outcomeOf({ standing, record }: Told, isTaken: boolean): Outcome {
  if (!isTaken) return { standing, isFoundOut: true }
  return { standing: standing === 'his' && !(record && !driverIn(record)) ? 'his' : 'lost' }
}

/** Asks until the server has told how the job stands, or until an answer has come by another way: then nothing. */
async function findOut(
  job: JobName,
  { onSilence = () => {}, isTaken = false }: Question,
): Promise<Outcome | undefined> {
  let guesses = 0
  for (let questions = 0; isAskedFor(job); questions++) {
    const told = await askStanding(job)
    if (told && (!told.isGuess || guesses === MOST_GUESSES)) return outcomeOf(told, isTaken)
    onSilence()
    await pause(pauseBefore(told ? guesses++ : Math.max(questions - QUICK_QUESTIONS, 0)))
  }
  return wordOn(job) === 'his' ? { standing: 'his' } : undefined
}

/** The accepts that are on their way or in doubt, by job: each takes an outcome that was learnt by another way. */
const open = new Map<string, (outcome: Outcome | undefined) => void>()

/** Waits for the outcome, and until earlier accepts are answered: the driver drives first to whom he has promised it first. */
async function settle(job: JobName, find: (onOutcome: (outcome?: Outcome) => void) => void) {
  const key = keyOf(job)
  let isLatest = () => true
  const outcome = await new Promise<Outcome | undefined>(resolve => {
    open.set(key, resolve)
    isLatest = () => open.get(key) === resolve
    find(resolve)
  })
  // He has accepted the same job again meanwhile. What is known of the first accept may be older than that.
  if (!isLatest()) return undefined
  open.delete(key)
  const isHis = outcome?.standing === 'his'
  if (isHis)
    await within(
      LONGEST_TURN,
      untilSaid(() => !isPromisedLater(job)),
    )
  if (!hearAnswer(job, isHis)) return undefined
  // The driver counted on it.
  if (outcome?.isFoundOut && outcome.standing === 'lost') loseJob(job)
  return outcome
}

/**
 * Accepts a job for the driver. Resolves with what has become of it once the server has said so; with nothing where it was
 * called off meanwhile.
 */
export function acceptJob(
  job: CurrentTrip,
  send: SendAccept,
  { onSilence, ...wish }: Wish & Pick<Question, 'onSilence'> = {},
): Promise<Outcome | undefined> {
  askFor(job, wish)
  return settle(job, onOutcome =>
    send(
      () => onOutcome({ standing: 'his' }),
      (message, code, isUnderMaintenance) => {
        const errorCode = isUnderMaintenance ? undefined : code
        const isTaken = errorCode === RIDE_ALREADY_ACCEPTED
        // Without a network there is no message, and nothing was sent.
        if (!message && errorCode === undefined) onOutcome({ standing: 'offered' })
        else if (errorCode !== undefined && !isTaken) onOutcome({ standing: 'lost' })
        else findOut(job, { onSilence, isTaken }).then(onOutcome)
      },
    ),
  )
}

/** For an accept of an earlier page, to which the server had not replied. */
export function resumeAccept(
  job: CurrentTrip,
  wish: Wish,
  onSilence: () => void,
): Promise<Outcome | undefined> {
  askFor(job, wish)
  return settle(job, onOutcome => findOut(job, { onSilence }).then(onOutcome))
}

/**
 * Looks at once what has become of the accepts that fill the driver's hands. A record that names a driver is an answer to
 * them; one that still shows the job as open may only be older.
 */
export const checkAccepts = () =>
  Promise.all(
    openAccepts().map(async job => {
      const told = await askStanding(job)
      const { standing, record } = told ?? {}
      const isAnswered =
        !!record && !!driverIn(record) && standingIn(job.type, statusIn(record)) !== 'offered'
      if (standing && isAnswered) open.get(keyOf(job))?.({ standing, isFoundOut: true })
    }),
  )
