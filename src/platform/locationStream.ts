import type { LocationFix } from '#/base/geo'
import { steadyTime } from './phoneClock'
import { phoneSwitches } from './phoneSwitches'
import { type Position, positionService } from './position'

/** Milliseconds from one report to the next, also while the phone does not move. */
const BEAT = 5000
const FAST_BEAT = 2000
/** Milliseconds for which a position counts as where the phone is now. */
const FRESH = 1500
/** Milliseconds without a position after which its service counts as switched off. Tunnels are shorter. */
const LONGEST_LOSS = 120_000

let beat = BEAT

/** Reports come more often while a job runs. */
export function setHigherFrequency(isHigher: boolean): void {
  beat = isHigher ? FAST_BEAT : BEAT
}

let reportNow: (() => void) | undefined

/** Those who wait for the next report. While the link is restarted that comes from another stream. */
const waiting: (() => void)[] = []

/** Reports the position out of turn, as soon as a fresh one is there, and settles then. */
export const repeatPosition = (): Promise<void> =>
  new Promise(resolve => {
    waiting.push(resolve)
    reportNow?.()
  })

const toFix = ({ latitude, longitude, accuracy, speed, isMock }: Position): LocationFix => ({
  latitude,
  longitude,
  accuracy,
  // Browsers do not know the speed of a phone that stands.
  speed: speed ?? 0,
  isMock: phoneSwitches.isLocationMock ?? isMock ?? false,
})

/**
 * Reports where the phone is, on a steady beat, and when its position service is switched off or on again. A beat for
 * which the phone confirms no position is left out: a hidden page is told none. Returns the function that ends it.
 */
export function startLocationStream(
  listener: (fix: LocationFix) => void,
  onGps: (isOn: boolean) => void,
): () => void {
  let latest: { position: Position; time: number } | undefined
  let isOn = true
  /** The `steadyTime` of the loss; 0 while the position is known. */
  let lost = 0
  /** The next position is reported as it comes. */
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
      // The timers of a hidden page may be held back.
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
    // Nobody would hear when it is on again.
    switchTo(true)
  }
}
