import { within } from '#/base/within'
import { RIDE_ALREADY_ACCEPTED } from '#/config/codes/Constants'
import { REFUSED_STANDINGS, type Standing, settlesAccept } from '#/config/codes/services'
import { presentWait, screenInFront } from '#/core/navigation/asker'
import { type JobName, keyOf } from '#/core/store/jobNames'
import type { CurrentTrip } from '#/core/store/TripSlice'
import { outlastingCalls } from '#/net/request/openCalls'
import { startBackgroundTimer } from '#/platform/backgroundTimer'
import { fetchReachability, pause, pauseBefore } from '#/platform/reachability'
import { isPromisedLater, openAccepts } from './heldJobs'
import { askFor, followWords, hearAnswer, isAskedFor, untilSaid, type Wish, wordOn } from './lastWord'
import { isBeneath, loseJob } from './parting'
import { askStanding, driverIn, mayBeOffered, statusIn, type Told } from './standing'

// Sends the driver's accept of a job, from a request or from a list. If the reply is lost, the phone asks the server
// until it knows whether the driver has got the job.

/**
 * Without an `errorCode`, the server has not said anything. While it is under maintenance, its answers say nothing
 * either.
 */
export type OnFailure = (message?: string, errorCode?: number, isUnderMaintenance?: boolean) => void

export type SendAccept = (onAccepted: () => void, onFailure: OnFailure) => void

export type Outcome = {
  standing: Standing
  /** The reply was lost, so the phone has found this out by asking. Until then the driver counted on the job. */
  isFoundOut?: boolean
  /** The server has said why it refuses the accept, but another job had the driver's screen. */
  isUnread?: boolean
  /** What the server has said, unless its code only tells that the job is gone. */
  reason?: string
}

/** How often the server may refuse to tell of the job without a reason. After that, the phone takes the job as lost. */
const MOST_GUESSES = 5
/** So many questions without an answer follow each other quickly, as a dead spot may be short. */
const QUICK_QUESTIONS = 5
/** Milliseconds for which the driver waits for an answer at most. */
const LONGEST_SILENCE = 30_000
/** Milliseconds for which a job waits until the driver's earlier accepts are answered. */
const LONGEST_TURN = 5000

type Question = {
  /** Called after each question that the server has not answered clearly, and when the driver has waited long enough. */
  onSilence: () => void
  /**
   * The server has said that the job was already accepted. That may have been this driver, if the reply to his first
   * accept was lost. He has the job only if its record names him.
   */
  isTaken?: boolean
}

function outcomeOf(told: Told, isTaken: boolean): Outcome {
  const { standing, record } = told
  if (!isTaken) return { standing: mayBeOffered(told) ? 'offered' : standing, isFoundOut: true }
  return { standing: standing === 'his' && !(record && !driverIn(record)) ? 'his' : 'lost' }
}

/**
 * Asks the server how the job stands until it says so. Stops if the phone has learnt the outcome in another way: resolves
 * with `his` if the driver has the job, else with nothing.
 */
async function findOut(job: JobName, { onSilence, isTaken = false }: Question): Promise<Outcome | undefined> {
  const countLateCalls = () => (job.id === undefined ? 0 : outlastingCalls(job.id).length)
  let guesses = 0
  for (let questions = 0; isAskedFor(job); questions++) {
    const lateCalls = countLateCalls()
    const told = await askStanding(job)
    // The server has acted on the accept after all, and may have told this before it did.
    if (countLateCalls() < lateCalls) continue
    if (told && (!told.isGuess || guesses === MOST_GUESSES)) return outcomeOf(told, isTaken)
    onSilence()
    await pause(pauseBefore(told ? guesses++ : Math.max(questions - QUICK_QUESTIONS, 0)))
  }
  return wordOn(job) === 'his' ? { standing: 'his' } : undefined
}

/** For each job whose accept has no outcome yet: the function to call if the outcome is learnt in another way. */
const open = new Map<string, (outcome: Outcome | undefined) => void>()

// No answer matters any more for a job that was called off, so the driver does not wait for one.
followWords((job, word) => {
  if (word === 'gone') open.get(keyOf(job))?.(undefined)
})

/** Asks at once what has become of an accept. An answer that does not settle it is ignored. */
async function look(job: JobName): Promise<void> {
  if (!(await fetchReachability()).isConnected) return
  const { standing, errorCode, record = {} } = (await askStanding(job)) ?? {}
  const word = { status: statusIn(job, record), driver: driverIn(record), errorCode }
  if (standing && settlesAccept(job.type, word)) open.get(keyOf(job))?.({ standing, isFoundOut: true })
}

/** The same for all accepts that keep the driver from other jobs. */
export const checkAccepts = () => Promise.all(openAccepts().map(look))

/**
 * Lets the driver go on if he has waited long enough. The phone keeps asking, because a new question may get through while
 * an older one hangs. Returns the function that ends this.
 */
function outlastSilence(job: JobName, onSilence: () => void): () => void {
  let stop = () => {}
  function wait(): void {
    stop = startBackgroundTimer(LONGEST_SILENCE, () => {
      stop()
      onSilence()
      if (!isAskedFor(job)) return
      look(job)
      wait()
    })
  }
  wait()
  return () => stop()
}

/**
 * Waits for the outcome of an accept and notes it. If the driver has got the job, this first waits a little for the
 * answers to his earlier accepts, because he should drive first to the customer whom he has accepted first.
 */
async function settle(
  job: JobName,
  onSilence: () => void,
  find: (onOutcome: (outcome?: Outcome) => void) => void,
) {
  const key = keyOf(job)
  const stopAsking = outlastSilence(job, onSilence)
  let isLatest = () => true
  const outcome = await new Promise<Outcome | undefined>(resolve => {
    open.set(key, resolve)
    isLatest = () => open.get(key) === resolve
    find(resolve)
  })
  stopAsking()
  // The driver has accepted the same job again meanwhile. This outcome may be older than his second accept.
  if (!isLatest()) return undefined
  open.delete(key)
  const isHis = outcome?.standing === 'his'
  if (isHis)
    await within(
      LONGEST_TURN,
      untilSaid(() => !isPromisedLater(job)),
    )
  if (!hearAnswer(job, isHis)) return undefined
  // The driver counted on the job, so he must be told. If it is done, another driver has done it.
  const isUntold = outcome?.isFoundOut || outcome?.isUnread
  if (isUntold && !isHis && outcome.standing !== 'offered')
    loseJob(job, { reason: outcome.reason, isCountedOn: true })
  return outcome
}

/**
 * Accepts a job for the driver. Resolves with the outcome once the server has told it, or with nothing if the job was
 * called off meanwhile.
 */
export function acceptJob(
  job: CurrentTrip,
  send: SendAccept,
  { onSilence = () => {}, ...wish }: Wish & Partial<Pick<Question, 'onSilence'>> = {},
): Promise<Outcome | undefined> {
  askFor(job, wish)
  // In a list the driver reads why it has failed. If he has left that for another job, a notice tells him of a refusal, but
  // of any other failure only the message does.
  const list = screenInFront()
  presentWait().isQuiet ??= code => code !== undefined && screenInFront() !== list && isBeneath(job)
  return settle(job, onSilence, onOutcome =>
    send(
      () => onOutcome({ standing: 'his' }),
      (message, code, isUnderMaintenance) => {
        const errorCode = isUnderMaintenance ? undefined : code
        const isTaken = errorCode === RIDE_ALREADY_ACCEPTED
        const isUnread = !!presentWait().isQuiet?.(errorCode)
        // If there is no message either, the phone has no network and has sent nothing.
        if (!message && errorCode === undefined) onOutcome({ standing: 'offered' })
        else if (errorCode !== undefined && !isTaken) {
          // His wallet may be empty, for example. Only he can mend that.
          const reason = REFUSED_STANDINGS[errorCode] ? undefined : message
          onOutcome({ standing: 'lost', isUnread, reason })
        } else
          findOut(job, { onSilence, isTaken }).then(outcome => onOutcome(outcome && { ...outcome, isUnread }))
      },
    ),
  )
}

/** Finds out what has become of an accept that had no reply when the page was closed or reloaded. */
export function resumeAccept(
  job: CurrentTrip,
  wish: Wish,
  onSilence: () => void,
): Promise<Outcome | undefined> {
  askFor(job, wish)
  return settle(job, onSilence, onOutcome => findOut(job, { onSilence }).then(onOutcome))
}
