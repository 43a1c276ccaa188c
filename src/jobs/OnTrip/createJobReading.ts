import { STATUS_ACCEPTED, STATUS_ARRIVED, STATUS_IN_PROGRESS } from '#/config/codes/Constants'
import type { EventListeners } from '#/core/EventBus'
import { note, notesOf } from '#/core/store/jobNotes'
import { increaseLocationFrequency, startMQTTService } from '#/live/channel/LiveChannelService'
import { keepJob, leaveUnwatched, storedJob, watchAgain } from '#/live/inHand/heldJobs'
import { pathOf } from '#/live/inHand/roads'
import { RemoteLogger } from '#/net/reports/RemoteLogger'
import { repeatPosition } from '#/platform/locationStream'
import type { JobPhase } from './createJobPhase'
import { isAmong, isFinished, type OpenJob, type RunningJob, statusOf, withStatus } from './JobService'
import { unixNow } from './waitingPeriods'

/** Milliseconds. */
const BEFORE_RETRY = 5000
const BETWEEN_POLLS = 30_000

/**
 * Why the server is asked. In a `doubt` it is asked until it has answered. A `refusal` has told of the job's end
 * already, and leaves only to learn whether it was completed. A `poll` only looks whether the job has ended unnoticed.
 */
type Cause = 'opening' | 'doubt' | 'refusal' | 'poll'

/** All that the phone learns of a running job passes through here: its own record first, then what the server says. */
export function createJobReading<Job extends RunningJob>(
  { name, service, screen, hooks }: OpenJob<Job>,
  phase: JobPhase<Job>,
  updateMap: () => void,
) {
  const { id } = name
  const { type, statusField, endingCodes } = service
  const { write } = screen
  let retry: ReturnType<typeof setTimeout> | undefined
  let poll: ReturnType<typeof setInterval> | undefined

  const stored = () => storedJob<Job>(type, id)
  /** An answer that comes while the end is being sent tells of the past. */
  const mayAnswer = () => phase.isFollowed() && !phase.isEnding()

  /** Keeps and shows a record, or leaves when it shows the job as over. */
  function take(record: Job, cause: 'load' | 'step'): void {
    if (isFinished(service, record)) {
      phase.finishAs(record)
      return
    }
    const known = { ...record, id: record.id ?? id }
    const job = hooks.adapt?.(known) ?? known
    const status = statusOf(service, job)
    keepJob(type, job, status)
    if (status === STATUS_ARRIVED && (cause === 'step' || !notesOf(name).arrivedTimeStamp))
      note(name, { arrivedTimeStamp: unixNow() })
    RemoteLogger.setDefaultAttribute('label', String(id))
    write({ trip: job, loading: false })
    updateMap()
    hooks.onApplied?.(job, cause)
    // The path begins here, though the driver may turn to his navigation before the next beat. A street pickup, or a
    // start whose reply was lost, is under way without a step.
    if (cause === 'step' || (status === STATUS_IN_PROGRESS && !pathOf(id))) repeatPosition()
  }

  /** Asks the server, and takes over what it says. */
  function read(cause: Cause): void {
    if (id === undefined || !phase.isFollowed()) return
    const again = () => read(cause)
    const status = stored()?.[statusField]
    service.load(
      id,
      job => {
        if (!mayAnswer()) return
        const kept = stored()
        if (status !== undefined && !kept) return
        // The job has moved on since the question: the answer tells of the past.
        if (String(kept?.[statusField]) !== String(status)) return again()
        if (!isFinished(service, job)) {
          if (cause === 'refusal') return phase.drop()
          if (cause === 'poll') return hooks.onPolled?.(screen.read().trip)
          increaseLocationFrequency(true)
        }
        // Some records leave the customer out, but his own record may have told of him since.
        take({ ...kept, ...job, user: job.user ?? kept?.user }, 'load')
      },
      (_message, errorCode) => {
        if (cause === 'poll' || !mayAnswer()) return
        write({ loading: false })
        const isOver =
          isAmong(endingCodes.load, errorCode) || (cause === 'refusal' && errorCode !== undefined)
        // A request tells too little to end its job by: not even that the fare is the meter's.
        const isKeptWhole = stored()?.price_type !== undefined
        if (isOver) phase.drop()
        else if (cause !== 'opening' || !isKeptWhole) {
          clearTimeout(retry)
          retry = setTimeout(again, BEFORE_RETRY)
        }
      },
    )
  }

  function stopPolling(): void {
    clearInterval(poll)
    poll = undefined
  }

  /** The live link, which would tell of the job's end, is down. */
  function startPolling(): void {
    poll ??= setInterval(() => read('poll'), BETWEEN_POLLS)
  }

  const linkListeners: EventListeners = service.followsLink
    ? {
        MqttConnect() {
          write({ showGrayOutView: false })
          stopPolling()
          // What the link has not delivered until now is asked for, also after a restart that broke no link.
          read('poll')
        },
        MqttDisconnect: startPolling,
        disconnectOnDelay() {
          write({ showGrayOutView: true })
          // A link that never came up, as after a restart, is not told as broken.
          startPolling()
        },
      }
    : // Without a notice the driver could not bring the link back himself.
      { disconnectOnDelay: startMQTTService, MqttConnect: () => read('poll') }

  return {
    read,
    linkListeners,

    /** Shows what the phone knows at once, and asks the server where that is not enough. */
    start(given: Partial<Job> | undefined): void {
      const kept = stored()
      if (kept?.[statusField] !== undefined) take(kept, 'load')
      else if (given?.[statusField] !== undefined) {
        const job = given as Job
        // A request's own record still has the status with which it rang.
        take(isFinished(service, job) ? withStatus(service, job, STATUS_ACCEPTED) : job, 'load')
      }
      if (watchAgain(name) || notesOf(name).isEndAskedFor) read('doubt')
      else if (!service.trustsStoredJob || kept?.price_type === undefined) read('opening')
      else if (phase.isRunning()) increaseLocationFrequency(true)
    },

    /** The server has taken a step. */
    moveTo: (status: number) =>
      take(withStatus(service, { ...stored(), ...screen.read().trip }, status), 'step'),

    /** The job is over, or its screen closes. */
    stop(): void {
      stopPolling()
      clearTimeout(retry)
      if (service.trustsStoredJob && phase.isRunning()) leaveUnwatched(name)
    },
  }
}

export type JobReading<Job extends RunningJob> = ReturnType<typeof createJobReading<Job>>
