import { STATUS_COMPLETED } from '#/config/codes/Constants'
import { notesOf } from '#/core/store/jobNotes'
import { increaseLocationFrequency } from '#/live/channel/LiveChannelService'
import { dropJob, isHeld, isRunningJob } from '#/live/inHand/heldJobs'
import { isListed } from '#/live/inHand/listedJobs'
import { sayOnScreen } from '#/live/inHand/parting'
import { showJobEnd } from '#/live/inHand/showJobEnd'
import type { Told } from '#/live/inHand/standing'
import { sendUnsentRoads } from '#/live/location/sendRoads'
import { RemoteLogger } from '#/net/reports/RemoteLogger'
import { formatAmount } from '#/rules/amounts'
import { type StringKey, Strings } from '#/strings/Strings'
import { inform } from '#/ui/dialogs/confirm'
import { showFlashMessage } from '#/ui/dialogs/toasts'
import { createJobExit } from './createJobExit'
import { type OpenJob, type RunningJob, withStatus } from './JobService'

/** Milliseconds. */
const BEFORE_END_SCREEN = 800

/** The end went out while the server may not have had these tolls, so the end screen may show too little. */
function tellOfMissing(tolls: number): void {
  inform({
    message: Strings.formatString(Strings.toll_missing, formatAmount(tolls)),
  })
}

/**
 * Knows how far a job has come, and lets the driver leave its screen. The job is running until its end is sent, and
 * runs on if that fails. If the server accepts the end, the job is completed, and the driver has money to collect. If
 * the job ends in any other way, it is over. Only then `onOver` is called.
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

  /** Only for a job that the server has shown as over: the phone forgets its distance and its waiting times, too. */
  function drop(): void {
    if (phase !== 'completed') exit.drop()
  }

  /** Somebody has taken the job from the driver. */
  function lose(words?: StringKey): void {
    if (phase === 'completed' || phase === 'over') return
    exit.lose(words)
    const { announce = showFlashMessage } = service
    if (words) sayOnScreen(name, Strings[words], announce)
  }

  /** The server has closed the job: the driver goes on to collect his money. */
  function complete(job: Job): void {
    phase = 'completed'
    write({ showProgress: true })
    setTimeout(() => {
      // The job may have been dropped meanwhile. Then its note has been deleted with it. `isRunningJob` would not tell: the
      // driver may have accepted other cargo since, which is in hand now.
      const { isEndAskedFor, missingTolls } = notesOf(name)
      if (!isEndAskedFor) return
      increaseLocationFrequency(false)
      showJobEnd(type, withStatus(service, job, STATUS_COMPLETED))
      if (missingTolls) tellOfMissing(missingTolls)
      dropJob(name)
      sendUnsentRoads()
      RemoteLogger.setDefaultAttribute('label', '')
    }, BEFORE_END_SCREEN)
  }

  return {
    setOpen: exit.setOpen,
    /** Whether the job is in hand, and neither over nor being ended. */
    isRunning: () => phase === 'running' && isRunningJob(type, id),
    /**
     * Whether the job is still the driver's, and neither over nor being ended. Another job may be in hand. This is what
     * counts once he has confirmed a step, because a photo may take long to send.
     */
    isHis: () => phase === 'running' && (isRunningJob(type, id) || isHeld(name) || isListed(name)),
    isEnding: () => phase === 'ending',
    isOver: () => phase === 'over',
    /** Whether the job's screen is open, and the job is neither completed nor over. */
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
    /** For a record that shows the job as over. If this phone has asked for the end, there is money to collect. */
    finishAs(job: Job, { standing, words, isToCollect }: Told): void {
      if (isToCollect) complete({ ...read().trip, ...job })
      else if (standing === 'done') drop()
      else lose(words)
    },
    resetToHome: exit.resetToHome,
  }
}

export type JobPhase<Job extends RunningJob> = ReturnType<typeof createJobPhase<Job>>
