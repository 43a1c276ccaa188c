import type { LocationFix } from '#/base/geo'
import { type Id, isSameId } from '#/base/ids'
import {
  PRICE_CALCULATION_TYPE_MANUAL,
  STATUS_ACCEPTED,
  STATUS_ARRIVED,
  STATUS_COMPLETED,
  STATUS_DRIVER_CANCCELED,
  STATUS_IN_PROGRESS,
} from '#/config/codes/Constants'
import { type EventListeners, listenToAll } from '#/core/EventBus'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { JobName } from '#/core/store/jobNames'
import { dropNotes, note, noteAtOnce, notesOf } from '#/core/store/jobNotes'
import { store } from '#/core/store/store'
import { CALLED_OFF, type JobEvent, jobNamedBy } from '#/jobs/concernsJob'
import { addToll } from '#/jobs/ViewTolls/tolls'
import {
  increaseLocationFrequency,
  restartMqttService,
  startMQTTService,
} from '#/live/channel/LiveChannelService'
import { dropTrip, isInHand, keepJob, leaveUnwatched, storedJob, watchAgain } from '#/live/inHand/heldJobs'
import { keepRequest } from '#/live/inHand/keptRequests'
import { returnToWork } from '#/live/inHand/returnToWork'
import { dropPath, pathOf } from '#/live/inHand/roads'
import { RemoteLogger } from '#/net/reports/RemoteLogger'
import { repeatPosition } from '#/platform/locationStream'
import { type StringKey, Strings } from '#/strings/Strings'
import { BottomAlertDialog } from '#/ui/dialogs/BottomAlertDialog'
import { showErrorToast, showFailureToast, showFlashMessage } from '#/ui/dialogs/toasts'
import { createJobMap } from './createJobMap'
import { createJobPoll } from './createJobPoll'
import type { JobHooks, JobService, RunningJob, StepFields } from './JobService'
import { askToCancel, openNavigationOptions } from './jobDialogs'
import { describeEnd, leaveCompletedJob, type Progress, progressOf } from './jobEnd'
import type { JobScreen } from './jobState'
import { sendSos } from './sendSos'
import { secondsAtPickup, unixNow } from './waitingPeriods'

/** Milliseconds. */
const BEFORE_RETRY = 5000
const BEFORE_END_SCREEN = 800

const isAmong = (codes: readonly number[] | undefined, code: number | undefined) =>
  code !== undefined && !!codes?.includes(code)

/**
 * Carries one job from its acceptance to its end, for as long as its screen is open: the one that the route has given,
 * else the one in hand. Replies and events may come at any time, and in any order: each acts only while it is this job
 * that runs.
 */
export function createJobControl<Job extends RunningJob>(
  service: JobService<Job>,
  screen: JobScreen<Job>,
  given: Partial<Job> | undefined,
  hooks: JobHooks<Job> = {},
) {
  const { type, route, statusField, endingCodes } = service
  const { read, write } = screen
  const { trip: slice } = store.getState()
  const id = given?.id ?? slice.trip?.id ?? slice.currentTrip.id
  const own: JobName = { type, id }
  const map = createJobMap(service, screen)
  const poll = createJobPoll(check)

  let phase: 'running' | 'ending' | 'completed' | 'over' = 'running'
  let isOpen = false
  let retry: ReturnType<typeof setTimeout> | undefined

  const stored = () => storedJob<Job>(type, id)
  const statusOf = (job: Job) => Number(job[statusField])
  const withStatus = (job: Job, status: number): Job => ({ ...job, [statusField]: status })
  const isCompleted = (job: Job) =>
    statusOf(job) === STATUS_COMPLETED || isAmong(service.completedStatuses, statusOf(job))
  const isFinished = (job: Job) => isCompleted(job) || CALLED_OFF.includes(statusOf(job))
  const isRunning = () => phase === 'running' && isInHand(type, id)
  const awaitsReplies = () => isOpen && phase === 'running'
  const wasAskedToEnd = () => !!notesOf(own).isEndAskedFor
  const driverId = () => read().trip.driver_id || (store.getState().session.user?.id ?? '')

  /** A request tells too little to end its job by: not even that the fare is the meter's. */
  const isKeptWhole = () => stored()?.price_type !== undefined

  // Leaving

  /** Leaves a job that is over, or stays on what lies above until the driver comes back. */
  function resetToHome(): void {
    if (phase !== 'over' || !isOpen || NavigationService.getScreen()?.name !== route) return
    returnToWork()
    RemoteLogger.setDefaultAttribute('label', '')
  }

  function stop(): void {
    poll.stop()
    clearTimeout(retry)
    hooks.onStop?.()
  }

  /** Only for a job that the server has shown as over: what was driven and waited goes with it. */
  function drop(notice?: StringKey): void {
    if (phase === 'completed' || phase === 'over') return
    phase = 'over'
    stop()
    if (id === undefined || isInHand(type, id)) dropTrip()
    else {
      dropPath(id)
      dropNotes(own)
    }
    write({ showProgress: false, showMeterPopup: false, isAddingToll: false })
    resetToHome()
    const { announce = showFlashMessage } = service
    if (notice) announce(Strings[notice])
  }

  function complete(job: Job): void {
    phase = 'completed'
    write({ showProgress: true })
    setTimeout(() => leaveCompletedJob(service, withStatus(job, STATUS_COMPLETED)), BEFORE_END_SCREEN)
  }

  /** The reply to an end that this phone asked for may have been lost: then there is still money to collect. */
  function finishAs(job: Job): void {
    if (isCompleted(job) && wasAskedToEnd()) complete({ ...read().trip, ...job })
    else drop(service.notices[statusOf(job)])
  }

  // Reading

  function apply(record: Job, cause: 'load' | 'step'): void {
    const job = hooks.adapt?.(record) ?? record
    keepJob(type, job, statusOf(job))
    if (statusOf(job) === STATUS_ARRIVED && (cause === 'step' || !notesOf(own).arrivedTimeStamp))
      note(own, { arrivedTimeStamp: unixNow() })
    RemoteLogger.setDefaultAttribute('label', String(id))
    write({ trip: job, loading: false })
    map.update()
    hooks.onApplied?.(job, cause)
  }

  function show(job: Job): void {
    if (isFinished(job)) {
      finishAs(job)
      return
    }
    apply({ ...job, id: job.id ?? id }, 'load')
    // A street pickup, or a start whose reply was lost, is under way without a step that would have begun its path.
    if (statusOf(job) === STATUS_IN_PROGRESS && !pathOf(id)) repeatPosition()
  }

  function tryAgain(ask: () => void): void {
    clearTimeout(retry)
    if (awaitsReplies()) retry = setTimeout(ask, BEFORE_RETRY)
  }

  /**
   * Reads the job and shows it as the server has it. `isNeeded` asks until the server has answered. `isOver` says that a
   * refusal has told of the job's end already, and leaves only to learn whether it was completed.
   */
  function load({ isNeeded = false, isOver = false } = {}): void {
    if (id === undefined || !awaitsReplies()) return
    const again = () => load({ isNeeded, isOver })
    const status = stored()?.[statusField]
    service.load(
      id,
      job => {
        if (!awaitsReplies()) return
        const kept = stored()
        if (status !== undefined && !kept) return
        // The job has moved on since the question: the answer tells of the past.
        if (String(kept?.[statusField]) !== String(status)) return again()
        if (isOver && !isFinished(job)) return drop()
        if (!isFinished(job)) increaseLocationFrequency(true)
        // Some records leave the customer out, but his own record may have told of him since.
        show({ ...kept, ...job, user: job.user ?? kept?.user })
      },
      (_message, errorCode) => {
        if (!awaitsReplies()) return
        write({ loading: false })
        if (isAmong(endingCodes.load, errorCode) || (isOver && errorCode !== undefined)) drop()
        else if (isNeeded || !isKeptWhole()) tryAgain(again)
      },
    )
  }

  /** Looks whether the job has ended unnoticed. */
  function check(): void {
    if (id === undefined) return
    service.load(
      id,
      job => {
        if (!awaitsReplies()) return
        if (isFinished(job)) finishAs(job)
        else hooks.onPolled?.(read().trip)
      },
      () => {},
    )
  }

  /** Shows what the phone knows at once. A request's own record still has the status with which it rang. */
  function begin(): void {
    const kept = stored()
    if (kept?.[statusField] !== undefined) show(kept)
    else if (given?.[statusField] !== undefined) {
      const job = given as Job
      show(isFinished(job) ? withStatus(job, STATUS_ACCEPTED) : job)
    }
    const isInDoubt = watchAgain(own) || wasAskedToEnd()
    if (isInDoubt || !service.trustsStoredJob || kept?.price_type === undefined) load({ isNeeded: isInDoubt })
    else if (isRunning()) increaseLocationFrequency(true)
  }

  // Steps

  function stepTo(status: number, fields: StepFields | { other_cancel: string } | { reason_for_cancel: Id }) {
    const job = read().trip
    const usual = { _path: id ?? '', driver_id: driverId(), user_id: job.user_id || undefined }
    return { job, status, fields: { ...usual, ...fields } }
  }

  function onStepFailed(status: number, errorCode: number | undefined): void {
    if (isAmong(endingCodes.step(status), errorCode)) drop()
    // No refusal came from the server: it may have taken the step, and its reply been lost.
    else if (errorCode === undefined) load({ isNeeded: true })
  }

  function sendStep(status: number, fields: StepFields): void {
    write({ showProgress: true })
    service.step(
      stepTo(status, fields),
      () => {
        write({ showProgress: false })
        if (!isRunning()) return
        apply(withStatus({ ...stored(), ...read().trip }, status), 'step')
        // The path must begin here, though the driver may turn to his navigation before the next beat.
        repeatPosition()
      },
      (_message, errorCode) => {
        write({ showProgress: false })
        onStepFailed(status, errorCode)
      },
    )
  }

  function cancel(reason: Id, isOwnWords?: boolean): void {
    if (!isRunning()) return
    const status = STATUS_DRIVER_CANCCELED
    service.step(
      stepTo(status, isOwnWords ? { other_cancel: String(reason) } : { reason_for_cancel: reason }),
      () => drop(),
      (message, errorCode) => {
        onStepFailed(status, errorCode)
        if (phase === 'running') showFailureToast(message, errorCode)
      },
      true,
    )
  }

  function resume(): void {
    phase = 'running'
    write({ showProgress: false })
  }

  async function sendEnd(progress: Promise<Progress>, extra: StepFields, meterFare?: string) {
    phase = 'ending'
    write({ showProgress: true })
    const place = await describeEnd(await progress)
    // It was cancelled while its address was looked up.
    if (phase !== 'ending' || id === undefined) return
    if (!place || (service.needsAddress && !place.dropoff_location)) {
      resume()
      return showErrorToast(Strings.msgNoLocationFound)
    }
    noteAtOnce(own, { isEndAskedFor: true })
    service.end(
      { id, job: read().trip, fields: { driver_id: driverId(), ...place, ...extra }, meterFare },
      () => {
        if (phase === 'ending') complete(read().trip)
      },
      errorCode => {
        if (phase !== 'ending') return
        resume()
        // The end may have gone through and its reply been lost: ask again.
        load({ isNeeded: true, isOver: isAmong(endingCodes.end, errorCode) })
      },
    )
  }

  const mayStep = () => isRunning() && !read().showProgress

  async function takeStep(status: number, meterFare?: string): Promise<void> {
    if (!mayStep()) return
    const job = read().trip
    const atPress = status === STATUS_COMPLETED && service.endsWherePressed ? progressOf(id) : undefined
    const extra = hooks.beforeStep ? await hooks.beforeStep(status, { job, isMetered: !!meterFare }) : {}
    if (!extra || !mayStep() || statusOf(read().trip) === status) return
    if (status !== STATUS_COMPLETED) sendStep(status, extra)
    else sendEnd(atPress ?? progressOf(id), extra, meterFare)
  }

  // Listening

  const onCancelled = (notice: StringKey) => (event: JobEvent | undefined) => {
    const named = jobNamedBy(event, service.idField)
    if (named === undefined) load({ isNeeded: true })
    else if (isSameId(named, id)) drop(notice)
    else hooks.onOtherCancelled?.(named)
  }

  const linkListeners: EventListeners = service.followsLink
    ? {
        MqttConnect() {
          write({ showGrayOutView: false })
          poll.end()
        },
        MqttDisconnect: () => poll.start(),
        disconnectOnDelay() {
          write({ showGrayOutView: true })
          // A link that never came up, as after a restart, is not told as broken.
          poll.start()
        },
      }
    : // Without a notice the driver could not bring the link back himself.
      { disconnectOnDelay: startMQTTService, MqttConnect: check }

  const listeners: EventListeners = {
    current_location(fix: LocationFix) {
      if (phase === 'over') return
      map.update(fix)
      hooks.onPosition?.(fix)
    },
    ...Object.fromEntries(
      Object.entries(service.cancelEvents).map(([event, notice]) => [event, onCancelled(notice)]),
    ),
    ...linkListeners,
    ...hooks.listeners,
  }

  return {
    id,
    /** Whether the job is in hand, and neither over nor about to be. */
    isRunning,
    /** Reads the job anew, for it is known to have changed. */
    reload: () => load({ isNeeded: true }),
    clearRoad: map.clearRoad,
    secondsAtPickup: () => secondsAtPickup(own),
    /** The driver's car, for the map. */
    cordinates: map.car,

    /** Returns the function that closes the screen. */
    open(): () => void {
      isOpen = true
      BottomAlertDialog.hide()
      startMQTTService()
      keepRequest({})
      const stopListening = listenToAll(route, listeners)
      if (id === undefined) drop()
      else begin()

      return () => {
        isOpen = false
        if (service.trustsStoredJob && isRunning()) leaveUnwatched(own)
        stopListening()
        stop()
      }
    },

    resetToHome,
    onMapRef: map.attach,
    /** Takes the job to a status. "Completed" ends it, after the meter's fare where it is priced so. */
    onUpdateStatus(status: number): void {
      const isMetered = Number(read().trip.price_type) === PRICE_CALCULATION_TYPE_MANUAL
      if (status !== STATUS_COMPLETED || !isMetered) takeStep(status)
      else if (mayStep()) write({ showMeterPopup: true })
    },
    onAddMeterFare(fare?: string): void {
      write({ showMeterPopup: false })
      if (fare) takeStep(STATUS_COMPLETED, fare)
    },
    onCancelTrip(): void {
      const job = read().trip
      const { showOtherReason, ...question } = service.cancelQuestion(job)
      askToCancel(question, { tripType: type, tripStatus: statusOf(job), showOtherReason, onCancel: cancel })
    },
    onNavigation: () => openNavigationOptions(service.nextStop(read().trip)),
    onSos: () => sendSos(id ?? '', type),
    onViewToll: () => NavigationService.push('ViewTolls', { tripId: id ?? '', tripType: type }),
    onOpenToll: () => write({ isAddingToll: true }),
    onCloseToll: () => write({ isAddingToll: false }),
    onChangeToll: (tolls: string) => write({ tolls }),
    onAddToll(): void {
      if (id !== undefined) addToll({ type, id, driverId: driverId() }, read().tolls)
    },
    onRetry(): void {
      write({ showGrayOutView: false })
      restartMqttService()
    },
  }
}

export type JobControl = ReturnType<typeof createJobControl>
