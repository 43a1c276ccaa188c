import type { LocationFix } from '#/base/geo'
import { steadyTime } from './phoneClock'
import { phoneSwitches } from './phoneSwitches'
import { type Position, positionService } from './position'

/** Milliseconds between two reports, also while the phone does not move. */
const BEAT = 5000
const FAST_BEAT = 2000
/** Milliseconds for which a position counts as where the phone is now. */
const FRESH = 1500
/**
 * Milliseconds without a position after which the position service counts as switched off. A drive through a tunnel is
 * shorter.
 */
const LONGEST_LOSS = 120_000

let beat = BEAT

/** Has the position reported more often, as during a job. */
export function setHigherFrequency(isHigher: boolean): void {
  beat = isHigher ? FAST_BEAT : BEAT
}

let reportNow: (() => void) | undefined

/**
 * Callers of `repeatPosition` that wait for the next report. If the live link restarts meanwhile, the new stream answers
 * them.
 */
const waiting: (() => void)[] = []

/**
 * Reports the position before its next turn, as soon as there is a fresh one. Resolves when it has been reported, or at
 * once if the position service is off.
 */
export const repeatPosition = (): Promise<void> =>
  new Promise(resolve => {
    waiting.push(resolve)
    reportNow?.()
  })

const toFix = ({ latitude, longitude, accuracy, speed, isMock }: Position): LocationFix => ({
  latitude,
  longitude,
  accuracy,
  // Browsers give no speed for a phone that does not move.
  speed: speed ?? 0,
  isMock: phoneSwitches.isLocationMock ?? isMock ?? false,
})

/**
 * Reports the phone's position on a steady beat, and tells when the position service goes off or on again. Only a
 * position that the phone has just confirmed is reported, never an old one. So a hidden page, for example, reports
 * nothing. Returns a function that stops it.
 */
export function startLocationStream(
  listener: (fix: LocationFix) => void,
  onGps: (isOn: boolean) => void,
): () => void {
  let latest: { position: Position; time: number } | undefined
  let isOn = true
  /** The `steadyTime` at which the position was lost; 0 while it is known. */
  let lost = 0
  /** Set if a report is overdue: the next position is then reported at once. */
  let isDue = true
  let reported = 0
  let timer: ReturnType<typeof setTimeout> | undefined

  function switchTo(state: boolean): void {
    if (isOn === state) return
    isOn = state
    onGps(state)
  }

  function report(): void {
    clearTimeout(timer)
    timer = setTimeout(report, beat)
    if (lost && steadyTime() - lost >= LONGEST_LOSS) switchTo(false)
    const age = latest ? steadyTime() - latest.time : 0
    if (latest && age < FRESH) {
      isDue = false
      reported = steadyTime()
      listener({ ...toFix(latest.position), age })
    } else {
      isDue = true
      positionService.confirm()
    }
    if (!isDue || !isOn) for (const resolve of waiting.splice(0)) resolve()
  }

  const unfollow = positionService.follow(
    position => {
      latest = { position, time: steadyTime() }
      lost = 0
      switchTo(true)
      // Do not rely on the timer alone: the browser delays the timers of a hidden page.
      if (isDue || steadyTime() - reported >= beat) report()
    },
    isRefused => {
      latest = undefined
      lost ||= steadyTime()
      if (isRefused) switchTo(false)
    },
  )
  timer = setTimeout(report, beat)
  reportNow = report
  return () => {
    if (reportNow === report) reportNow = undefined
    clearTimeout(timer)
    unfollow()
    // Ends an alert that says that the service is off: from now on nothing would tell when it is on again.
    switchTo(true)
  }
}
