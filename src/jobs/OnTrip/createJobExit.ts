import { NavigationService } from '#/core/navigation/NavigationService'
import type { RouteName } from '#/core/navigation/RouteParams'
import type { JobName } from '#/core/store/jobNames'
import { dropJob } from '#/live/inHand/heldJobs'
import { loseJob } from '#/live/inHand/parting'
import { openWorkOrHome } from '#/live/inHand/workScreens'
import { type StringKey, Strings } from '#/strings/Strings'

type Options = {
  name: JobName
  /** The job's screen. */
  route: RouteName
  /** Called once, just before the phone forgets the job. */
  onOver?(): void
  /** Called once the driver has left the screen for that reason. */
  onLeft?(): void
}

/** How a job's screen is left: the job is over, or somebody has taken it from the driver. */
export function createJobExit({ name, route, onOver, onLeft }: Options) {
  let isOpen = false
  let isOver = false

  /** Leaves the screen of a job that is over; if another screen lies above it, not before the driver comes back. */
  function resetToHome(): void {
    if (!isOver || !isOpen || NavigationService.getScreen()?.name !== route) return
    openWorkOrHome()
    onLeft?.()
  }

  function drop(): void {
    if (isOver) return
    isOver = true
    onOver?.()
    dropJob(name)
    resetToHome()
  }

  return {
    setOpen(isNowOpen: boolean): void {
      isOpen = isNowOpen
    },
    isOver: () => isOver,
    /** Whether the job's screen is open and the job is not over. Another screen may lie above it. */
    isFollowed: () => isOpen && !isOver,
    resetToHome,
    drop,

    /** Somebody has taken the job from the driver. */
    lose(words?: StringKey): void {
      if (isOver) return
      // He has its screen open, so he must learn of it.
      loseJob(name, { reason: words && Strings[words], isCountedOn: true })
      drop()
    },
  }
}
