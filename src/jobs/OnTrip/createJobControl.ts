import type { LocationFix } from '#/base/geo'
import { isSameId } from '#/base/ids'
import { PRICE_CALCULATION_TYPE_MANUAL, STATUS_COMPLETED, STATUS_IN_PROGRESS } from '#/config/codes/Constants'
import { type EventListeners, listenToAll } from '#/core/EventBus'
import { NavigationService } from '#/core/navigation/NavigationService'
import { note, notesOf } from '#/core/store/jobNotes'
import { store } from '#/core/store/store'
import { type JobEvent, jobNamedBy } from '#/jobs/concernsJob'
import { startMQTTService } from '#/live/channel/LiveChannelService'
import { addToll } from '#/live/fare/tolls'
import { goOnWith } from '#/live/inHand/heldJobs'
import { statusIn } from '#/live/inHand/standing'
import type { StringKey } from '#/strings/Strings'
import { createJobMap } from './createJobMap'
import { createJobPhase } from './createJobPhase'
import { createJobReading } from './createJobReading'
import { createJobSteps } from './createJobSteps'
import type { JobHooks, JobService, RunningJob } from './JobService'
import { askToCancel, openNavigationOptions } from './jobDialogs'
import type { JobScreen } from './jobState'
import { sendSos } from './sendSos'
import { secondsAtPickup } from './waitingPeriods'

/**
 * Runs one job from its acceptance to its end, as long as its screen is open. It is the job that the route names, else
 * the one in hand. Replies and events may come at any time and in any order, so each of them acts only while this job
 * is the one that runs.
 */
export function createJobControl<Job extends RunningJob>(
  service: JobService<Job>,
  screen: JobScreen<Job>,
  given: Partial<Job> | undefined,
  hooks: JobHooks<Job> = {},
) {
  const { type, route } = service
  const { read, write } = screen
  const { trip: slice } = store.getState()
  const id = given?.id ?? slice.trip?.id ?? slice.currentTrip.id
  const job = { name: { type, id }, service, screen, hooks }
  const map = createJobMap(service, screen)
  const phase = createJobPhase(job, stop)
  const reading = createJobReading(job, phase, map.update)
  const steps = createJobSteps(job, phase, reading)

  function stop(): void {
    reading.stop()
    hooks.onStop?.()
  }

  const onCancelled = (notice: StringKey) => (event: JobEvent | undefined) => {
    const named = jobNamedBy(event, type)
    if (named === undefined) reading.read()
    else if (isSameId(named, id)) phase.lose(notice)
  }

  const listeners: EventListeners = {
    current_location(fix: LocationFix) {
      if (phase.isOver()) return
      map.update(fix)
      steps.approach(fix)
      hooks.onPosition?.(fix)
    },
    ...Object.fromEntries(
      Object.entries(service.cancelEvents).map(([event, notice]) => [event, onCancelled(notice)]),
    ),
    ...reading.listeners,
    ...hooks.listeners,
  }

  return {
    id,
    isRunning: phase.isRunning,
    isHis: phase.isHis,
    /** Whether the customer or his goods are on board. */
    isUnderWay: () => statusIn(service, read().trip) === STATUS_IN_PROGRESS,
    /** Asks the server for the job again, because it has changed or may have. */
    reload: reading.readOnceOnline,
    followsLink: service.followsLink,
    secondsAtPickup: () => secondsAtPickup(job.name),

    /** Returns the function that closes the screen. */
    open(): () => void {
      phase.setOpen(true)
      startMQTTService()
      const stopListening = listenToAll(route, listeners)
      if (id === undefined) phase.drop()
      else reading.start(given)

      return () => {
        phase.setOpen(false)
        stopListening()
        stop()
      }
    },

    /** The screen has come to the front. */
    onFocus(): void {
      phase.resetToHome()
      const { trip } = read()
      if (phase.isFollowed() && isSameId(trip.id, id)) goOnWith(type, trip, statusIn(service, trip))
    },
    onMapRef: map.attach,
    /** Takes the job to a status. "Completed" ends it; for a meter fare the driver is asked for the amount first. */
    onUpdateStatus(status: number): void {
      const isMetered = Number(read().trip.price_type) === PRICE_CALCULATION_TYPE_MANUAL
      if (status !== STATUS_COMPLETED || !isMetered) steps.take(status)
      else if (steps.mayStep()) write({ showMeterPopup: true })
    },
    typedFare: () => notesOf(job.name).meterFare,
    onAddMeterFare(fare?: string): void {
      write({ showMeterPopup: false })
      if (!fare) return
      note(job.name, { meterFare: fare })
      steps.take(STATUS_COMPLETED, fare)
    },
    onCancelTrip(): void {
      const { trip } = read()
      const job = { tripType: type, tripStatus: statusIn(service, trip) }
      askToCancel(service.cancelQuestion(trip), job, steps.cancel)
    },
    onNavigation: () => openNavigationOptions(service.nextStop(read().trip)),
    onSos: () => sendSos(id ?? '', type),
    onViewToll: () => NavigationService.push('ViewTolls', { tripId: id ?? '', tripType: type }),
    onOpenToll: () => write({ isAddingToll: true }),
    onCloseToll: () => write({ isAddingToll: false }),
    onChangeToll: (tolls: string) => write({ tolls }),
    onAddToll(): void {
      if (id !== undefined) addToll({ type, id, driverId: steps.driverId() }, read().tolls)
    },
  }
}

export type JobControl = ReturnType<typeof createJobControl>
