import { isSameId } from '#/base/ids'
import {
  STATUS_ACCEPTED,
  STATUS_ARRIVED,
  STATUS_IN_PROGRESS,
  STATUS_PROCESSING,
} from '#/config/codes/Constants'
import { serviceFacts, standingIn } from '#/config/codes/services'
import { EventBus } from '#/core/EventBus'
import { NavigationService } from '#/core/navigation/NavigationService'
import { note, notesOf } from '#/core/store/jobNotes'
import { increaseLocationFrequency } from '#/live/channel/LiveChannelService'
import { knowsTolls, settleTolls, tollsInDoubt } from '#/live/fare/tolls'
import { isFromList, isRunningJob, keepJob, storedJob, takeNextTrip } from '#/live/inHand/heldJobs'
import { listJob } from '#/live/inHand/listedJobs'
import { pathOf } from '#/live/inHand/roads'
import { standingAfter, standingOf, statusIn, type Told } from '#/live/inHand/standing'
import { RemoteLogger } from '#/net/reports/RemoteLogger'
import type { GiveUp } from '#/net/request/operation'
import { repeatPosition } from '#/platform/locationStream'
import { pauseBefore } from '#/platform/reachability'
import { isOnTrip } from '#/rules/isOnTrip'
import type { JobPhase } from './createJobPhase'
import { createReadingTimes } from './createReadingTimes'
import { type Cause, keepStatus, type OpenJob, type RunningJob, withStatus } from './JobService'
import { unixNow } from './waitingPeriods'

/** Milliseconds. */
const AFTER_STEP = 5000

/**
 * All that the phone learns of a running job passes through here: first the record that the phone has kept, then what
 * the server says. The server's record holds whatever a live message would have told, so no message has to arrive.
 */
export function createJobReading<Job extends RunningJob>(
  { name, service, screen, hooks }: OpenJob<Job>,
  phase: JobPhase<Job>,
  updateMap: () => void,
) {
  const { id } = name
  const { type } = service
  const { statusField } = serviceFacts[type]
  const { write } = screen
  const { stopWaiting, askLater, startPolling, ...times } = createReadingTimes(() => read())
  let questions = 0
  let latestAnswer = 0
  /** How often in a row the server has been asked in vain. */
  let repeats = 0
  /** The status before the driver's last step. At first that is the status of an offer, which he has accepted. */
  let statusBefore: number | undefined = STATUS_PROCESSING
  /** The call that takes the job to a new status. The job's record may show that status before the reply comes. */
  let awaited: { status: number; giveUp: GiveUp | undefined } | undefined

  const stored = () => storedJob<Job>(type, id)
  const isOnScreen = () => phase.isFollowed() && NavigationService.getScreen()?.name === service.route
  /** The last record that the phone has of the job, also while the driver works on another one. */
  const lastKnown = () => {
    const { trip } = screen.read()
    return stored() ?? (isSameId(trip.id, id) ? trip : undefined)
  }
  /** While the end is being sent, an answer is out of date unless it shows the job as over. */
  const mayAnswer = (showsEnd: boolean) => phase.isFollowed() && (showsEnd || !phase.isEnding())

  /** Stops waiting for the reply to the last call, because the server has told in another way what has become of it. */
  function giveUpCall(): void {
    awaited?.giveUp?.()
    awaited = undefined
  }

  function finish(record: Job, told: Told): void {
    giveUpCall()
    phase.finishAs(record, told)
  }

  /** Keeps and shows a record. If it shows the job as over, the driver leaves the screen. */
  function take(record: Job, cause: Cause) {
    const told = standingOf(name, record, true)
    if (!told) return
    if (told.standing !== 'his') return finish(record, told)
    const known = { ...record, id: record.id ?? id }
    const job = hooks.adapt?.(known) ?? known
    const status = statusIn(service, job)
    // While the driver only looks at an order above a load's screen, he goes on with that order.
    if (isOnTrip() && !isRunningJob(type, id) && isFromList(name) && !isOnScreen())
      listJob({ ...name, status })
    else keepJob(type, job, status)
    if (status === STATUS_ARRIVED && (cause === 'step' || !notesOf(name).arrivedTimeStamp))
      note(name, { arrivedTimeStamp: unixNow() })
    RemoteLogger.setDefaultAttribute('label', String(id))
    increaseLocationFrequency(true)
    write({ trip: job, loading: false })
    updateMap()
    hooks.onApplied?.(job, cause)
    // An earlier page may have ended before its toll was booked, or another phone may have entered some.
    const isUnderWay = status === STATUS_IN_PROGRESS
    if (cause === 'load' && (tollsInDoubt(name) > 0 || (isUnderWay && !knowsTolls(name)))) settleTolls(name)
    // The recorded road begins with this position, and the driver may switch to his navigation application before the
    // next one comes. He need not have pressed a button here: a street pickup is under way from the start, and the
    // server may have begun a trip although its reply was lost.
    if (cause === 'step' || (isUnderWay && !pathOf(name))) repeatPosition()
  }

  /**
   * Asks the server until it has answered, and takes over all that it says. With `isOver` the server has refused the
   * end because there is no job to end. Its answer then only tells whether the job was completed.
   */
  function read({ isOver = false } = {}): void {
    if (id === undefined || !phase.isFollowed()) return
    stopWaiting()
    const question = ++questions
    const again = () => read({ isOver })
    /** Asks again. That answer counts even if it still shows the status before the driver's last step. */
    const askAndBelieve = () => {
      statusBefore = undefined
      again()
    }
    const status = stored()?.[statusField]
    service.load(
      id,
      job => {
        const told = standingOf(name, job, true)
        const isFinished = !!told && told.standing !== 'his'
        if (!mayAnswer(isFinished) || question < latestAnswer) return
        latestAnswer = question
        repeats = 0
        const kept = stored()
        if (status !== undefined && !kept) return
        // The job has moved on since the question, so the answer is out of date.
        if (String(kept?.[statusField]) !== String(status)) return again()
        if (told?.words === 'driver_changed') return phase.lose(told.words)
        if (isOver && !isFinished) return phase.drop()
        // An answer that comes right after a step may be out of date, too. The second answer of that kind counts.
        if (!told || statusIn(service, job) === statusBefore) return askLater(askAndBelieve, AFTER_STEP)
        const isStepTaken = statusIn(service, job) === awaited?.status
        statusBefore = isStepTaken && kept ? statusIn(service, kept) : undefined
        if (isStepTaken) {
          giveUpCall()
          write({ showProgress: false })
        }
        const known = lastKnown()
        // Some job records of the server lack the customer. The phone may have loaded him separately, so it keeps him.
        const record = { ...known, ...job, user: job.user ?? known?.user }
        take(known ? keepStatus(service, record, statusIn(service, known)) : record, 'load')
        // A ride may have waited because the driver had pressed that a load was delivered, and it is not.
        if (phase.isHis()) takeNextTrip()
      },
      (_message, errorCode) => {
        const told = standingAfter(name, errorCode, true)
        if (!mayAnswer(told?.standing === 'done') || question < questions) return
        write({ loading: false })
        if (told) finish(screen.read().trip, told)
        else if (isOver && errorCode !== undefined) phase.drop()
        else askLater(again, pauseBefore(repeats++))
      },
    )
  }

  return {
    ...times,
    read,

    /** Shows at once what the phone knows, then asks the server. */
    start(given: Partial<Job> | undefined): void {
      const kept = stored()
      if (kept?.[statusField] !== undefined) take(kept, 'open')
      else if (given?.[statusField] !== undefined) {
        const job = given as Job
        // The record of a request still has the status of an offer.
        const isOffer = standingIn(type, statusIn(service, job)) !== 'his'
        take(isOffer ? withStatus(service, job, STATUS_ACCEPTED) : job, 'open')
      }
      startPolling()
      read()
    },

    /** A call has been sent that takes the job to this status. */
    expect(status: number, giveUp: GiveUp | undefined): void {
      awaited = { status, giveUp }
    },

    /** The server has confirmed a step. */
    moveTo(status: number): void {
      awaited = undefined
      const job = { ...stored(), ...screen.read().trip }
      statusBefore = statusIn(service, stored() ?? job)
      take(withStatus(service, job, status), 'step')
      // The driver may have opened the job's screen anew meanwhile. That one has not heard of the step.
      if (phase.isFollowed()) read()
      else EventBus.post('catch_up', {})
    },

    /** The job is over, or its screen closes. */
    stop(): void {
      times.stop()
      if (phase.isOver()) giveUpCall()
    },
  }
}

export type JobReading<Job extends RunningJob> = ReturnType<typeof createJobReading<Job>>
