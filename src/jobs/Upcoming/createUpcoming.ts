import type { Id } from '#/base/ids'
import {
  RIDE_ALREADY_CANCELED,
  STATUS_ACCEPTED,
  STATUS_ARRIVING,
  STATUS_DRIVER_CANCCELED,
} from '#/config/codes/Constants'
import type { JobNewsName } from '#/core/liveEvents'
import type { RouteName } from '#/core/navigation/RouteParams'
import { store } from '#/core/store/store'
import { concernsJob, type JobEvent, jobNamedBy } from '#/jobs/concernsJob'
import { createJobExit } from '#/jobs/OnTrip/createJobExit'
import { type JobService, keepStatus, type RunningJob, withStatus } from '#/jobs/OnTrip/JobService'
import { askToCancel, type CancelReason, openNavigationOptions } from '#/jobs/OnTrip/jobDialogs'
import { areHandsFull, holdJob, isBehindAnother, isHeld, waitsForTurn } from '#/live/inHand/heldJobs'
import { giveBack, sayOnScreen } from '#/live/inHand/parting'
import { standingAfter, standingOf, statusIn, type Told } from '#/live/inHand/standing'
import {
  goBackOrToWork,
  openNewJob,
  openWorkOrHome,
  refuseChoice,
  refuseThirdJob,
} from '#/live/inHand/workScreens'
import { RemoteLogger } from '#/net/reports/RemoteLogger'
import { Strings } from '#/strings/Strings'
import { createScreenState } from '#/ui/createScreenState'
import { confirm } from '#/ui/dialogs/confirm'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { showErrorToast, showFailureToast, showToast } from '#/ui/dialogs/toasts'

/** What a service says about its booked jobs before their start, in addition to what it says about running ones. */
export type UpcomingService<Job extends RunningJob> = {
  service: JobService<Job>
  /** The screen before the start. */
  route: RouteName
  /** The live events by which the customer or the company cancels the job. */
  cancelledBy: Record<'user' | 'admin', JobNewsName>
  /** Milliseconds since the epoch for which the job is booked. */
  bookedFor(job: Job): number
  /** Asks for what the job's own record does not tell. It always calls `onDone`, even if it has found nothing. */
  complete?(job: Job, onDone: (found: Partial<Job>) => void): void
}

type State<Job> = { job?: Job; hasFailed?: boolean; isCompleting?: boolean }

/** Runs the screen of a booked job. Until the driver starts it, the phone knows the job only from his list. */
export function createUpcoming<Job extends RunningJob>(upcoming: UpcomingService<Job>, id: Id | undefined) {
  const { service, route } = upcoming
  const { type } = service
  const name = { id, type }
  const screen = createScreenState<State<Job>>({})
  const { isOver, isFollowed, drop, lose, ...exit } = createJobExit({ name, route })
  /** What `complete` has found. It stays on the screen while the job is read again. */
  let found: Partial<Job> | undefined

  /** Leaves the screen if the server has told that the driver cannot start the job any more. */
  function follow({ standing, words }: Told): void {
    if (standing === 'lost') lose(words)
    else if (standing !== 'his') drop()
    if (words === 'driver_changed')
      sayOnScreen(name, Strings.trip_assigned_to_another_driver_msg, showErrorToast)
  }

  /**
   * Returns the record if the job is still the driver's. If the record has no status, it gets the one that the screen
   * shows. If there is none either, or if the record is older than the driver's accept, the job counts as accepted.
   */
  function check(record: Job): Job | undefined {
    const known = screen.read().job
    const job = keepStatus(service, record, known ? statusIn(service, known) : STATUS_ACCEPTED)
    if (!isFollowed()) return
    const told = standingOf(name, job, true)
    if (!told) return withStatus(service, job, STATUS_ACCEPTED)
    follow(told)
    return isOver() ? undefined : job
  }

  function show(record: Job): void {
    const job = check(record)
    if (!job) return
    RemoteLogger.setDefaultAttribute('label', String(id))
    screen.write({ job: { ...job, ...found }, isCompleting: !!upcoming.complete && !found })
    upcoming.complete?.(job, more => {
      found = { ...found, ...more }
      // The job may have been read again meanwhile, so what was found is added to the newest record.
      screen.write({ job: { ...(screen.read().job ?? job), ...found }, isCompleting: false })
    })
  }

  function load(): void {
    screen.write({ hasFailed: false })
    if (id === undefined) drop()
    else
      service.load(id, show, (_message, errorCode) => {
        const told = isFollowed() ? standingAfter(name, errorCode, true) : undefined
        if (told) follow(told)
        else screen.write({ hasFailed: true })
      })
  }

  const stepOf = (job: Job) => ({
    _path: id ?? '',
    driver_id: job.driver_id || store.getState().session.user?.id,
    user_id: job.user_id || undefined,
  })

  /**
   * The server has started the job, so the phone keeps it as the driver's even if he has left this screen. If another
   * job is running, he finishes that one first.
   */
  function takeInHand(job: Job, status: number): void {
    const started = { id, status, type }
    holdJob(started)
    if (!isFollowed() || id === undefined) return
    if (isBehindAnother(started)) openWorkOrHome()
    openNewJob({ ...started, id }, { record: { ...withStatus(service, job, status), id } })
  }

  function start(record: Job) {
    const job = check(record)
    if (!job) return ProgressDialog.hide()
    const known = { ...screen.read().job, ...job }
    if (![STATUS_ACCEPTED, STATUS_ARRIVING].includes(statusIn(service, job))) {
      ProgressDialog.hide()
      return takeInHand(known, statusIn(service, job))
    }
    service.step(
      { job, status: STATUS_ARRIVING, fields: stepOf(job) },
      () => {
        ProgressDialog.hide()
        if (!isOver()) takeInHand(known, STATUS_ARRIVING)
      },
      (_message, errorCode) => {
        ProgressDialog.hide()
        if (errorCode === RIDE_ALREADY_CANCELED) drop()
      },
    )
  }

  function cancel(job: Job, why: CancelReason): void {
    if (!isFollowed()) return
    const step = { job, status: STATUS_DRIVER_CANCCELED, fields: { ...stepOf(job), ...why } }
    giveBack(
      name,
      (...answers) => service.step(step, ...answers, true),
      (isGone, message = '', errorCode) => {
        if (isGone) return drop()
        showFailureToast(message, errorCode)
        if (errorCode === undefined) load()
      },
    )
  }

  return {
    screen,
    /** Returns the function that closes the screen. */
    open(): () => void {
      exit.setOpen(true)
      load()
      return () => exit.setOpen(false)
    },
    resetToHome: exit.resetToHome,
    onRetry: load,

    onCancelled(event: JobEvent | undefined, key: JobNewsName): void {
      if (isOver() || !concernsJob(event, id, type)) return
      // A cancellation that names no job may mean another one, so the server's status decides.
      if (jobNamedBy(event, type) === undefined) {
        load()
        return
      }
      lose(service.cancelEvents[key])
      sayOnScreen(
        name,
        key === upcoming.cancelledBy.user ? Strings.customer_cancelled_trip : Strings.admin_cancelled_trip,
        showToast,
      )
    },

    /** Starts the job. It is read again first, because it may have gone to another driver while this one waited. */
    onUpdateStatus() {
      if (id === undefined) return
      if (waitsForTurn(name)) return refuseChoice()
      if (areHandsFull() && !isHeld({ id, type })) return refuseThirdJob()
      ProgressDialog.show()
      service.load(id, start, () => {
        ProgressDialog.hide()
        showErrorToast(Strings.something_went_wrong)
      })
    },

    onCancelTrip(): void {
      const { job } = screen.read()
      if (!job) return
      const named = { tripType: type, tripStatus: statusIn(service, job) }
      askToCancel(service.cancelQuestion(job), named, why => cancel(job, why))
    },

    onNavigation(): void {
      const { job } = screen.read()
      if (job) openNavigationOptions({ ...service.nextStop(job), wayPoints: [] })
    },

    onBack(): void {
      // This one starts later anyhow.
      if (waitsForTurn(name)) goBackOrToWork()
      else
        confirm({
          message: Strings.start_ride_later_confirm_msg,
          no: Strings.btnCANCEL,
          onYes: goBackOrToWork,
        })
    },
  }
}
