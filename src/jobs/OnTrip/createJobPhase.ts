import { STATUS_COMPLETED } from '#/config/codes/Constants'
import { notesOf } from '#/core/store/jobNotes'
import { increaseLocationFrequency } from '#/live/channel/LiveChannelService'
import { dropJob, isInHand } from '#/live/inHand/heldJobs'
import { showJobEnd } from '#/live/inHand/showJobEnd'
import type { Told } from '#/live/inHand/standing'
import { sendUnsentRoads } from '#/live/location/sendRoads'
import { RemoteLogger } from '#/net/reports/RemoteLogger'
import { type StringKey, Strings } from '#/strings/Strings'
import { showFlashMessage } from '#/ui/dialogs/toasts'
import { createJobExit } from './createJobExit'
import { type OpenJob, type RunningJob, withStatus } from './JobService'

/** Milliseconds. */
const BEFORE_END_SCREEN = 800

/**
 * How far the job of an on-trip screen has come, and how the driver leaves it. It runs until its end is sent, and runs
 * on if that fails. Then there is money to collect, or the job is over. `onOver` hears of the latter.
 */
export function createJobPhase<Job extends RunningJob>(
  { name, service, screen: { read, write } }: OpenJob<Job>,
  onOver: () => void,
) {
  const { id } = name
  const { type } = service
  let phase: 'running' | 'ending' | 'completed' | 'over' = 'running'
  const exit = createJobExit({
    name,
    route: service.route,
    onOver() {
      phase = 'over'
      onOver()
      increaseLocationFrequency(false)
      write({ showProgress: false, showMeterPopup: false, isAddingToll: false })
    },
    onLeft: () => RemoteLogger.setDefaultAttribute('label', ''),
  })

  /** Only for a job that the server has shown as over: what was driven and waited goes with it. */
  function drop(): void {
    if (phase !== 'completed') exit.drop()
  }

  /** The job was taken from the driver. */
  function lose(words?: StringKey): void {
    if (phase === 'completed' || phase === 'over') return
    exit.lose(words)
    const { announce = showFlashMessage } = service
    if (words) announce(Strings[words])
  }

  /** The server has closed the job: the driver goes on to collect his money. */
  function complete(job: Job): void {
    phase = 'completed'
    write({ showProgress: true })
    setTimeout(() => {
      // Cargo that he has accepted since may be in hand by now. This note goes with the job alone.
      if (!notesOf(name).isEndAskedFor) return
      increaseLocationFrequency(false)
      showJobEnd(type, withStatus(service, job, STATUS_COMPLETED))
      dropJob(name)
      sendUnsentRoads()
      RemoteLogger.setDefaultAttribute('label', '')
    }, BEFORE_END_SCREEN)
  }

  return {
    setOpen: exit.setOpen,
    /** Whether the job is in hand, and neither over nor about to be. */
    isRunning: () => phase === 'running' && isInHand(type, id),
    isEnding: () => phase === 'ending',
    isOver: () => phase === 'over',
    /** Whether the driver is on the job's screen and not done with it. */
    isFollowed: () => exit.isFollowed() && phase !== 'completed',

    beginEnd(): void {
      phase = 'ending'
      write({ showProgress: true })
    },
    /** The end could not be sent, or was refused. */
    resume(): void {
      phase = 'running'
      write({ showProgress: false })
    },
    complete,
    drop,
    lose,
    /** For a record that shows the job as over. An end that this phone asked for leaves money to collect. */
    finishAs(job: Job, { standing, words, isToCollect }: Told): void {
      if (isToCollect) complete({ ...read().trip, ...job })
      else if (standing === 'done') drop()
      else lose(words)
    },
    resetToHome: exit.resetToHome,
  }
}

export type JobPhase<Job extends RunningJob> = ReturnType<typeof createJobPhase<Job>>
