import type { LocationFix } from '#/base/geo'
import { phoneSwitches } from './phoneSwitches'
import { type Position, positionService } from './position'

/** Milliseconds from one report to the next, also while the phone does not move. */
const BEAT = 5000
const FAST_BEAT = 2000
/** Milliseconds without a position after which its service counts as switched off. Tunnels are shorter. */
const LONGEST_LOSS = 120_000

let beat = BEAT

/** Reports come more often while a job runs. */
export function setHigherFrequency(isHigher: boolean): void {
  beat = isHigher ? FAST_BEAT : BEAT
}

let reportNow = () => {}

/** Reports the position out of turn: somebody has only now begun to listen. */
export const repeatPosition = (): void => reportNow()

const toFix = ({ latitude, longitude, accuracy, speed, isMock }: Position): LocationFix => ({
  latitude,
  longitude,
  accuracy,
  // Browsers do not know the speed of a phone that stands.
  speed: speed ?? 0,
  isMock: phoneSwitches.isLocationMock ?? isMock ?? false,
})

/**
 * Reports where the phone is, on a steady beat, and when its position service is switched off or on again. Returns
 * the function that ends it.
 */
export function startLocationStream(
  listener: (fix: LocationFix) => void,
  onGps: (isOn: boolean) => void,
): () => void {
  let latest: Position | undefined
  let isOn = true
  /** Milliseconds since the epoch; 0 while the position is known. */
  let lost = 0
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
    if (lost && Date.now() - lost >= LONGEST_LOSS) switchTo(false)
    if (!latest) return
    reported = Date.now()
    listener(toFix(latest))
  }

  const unfollow = positionService.follow(
    position => {
      latest = position
      lost = 0
      switchTo(true)
      // The first at once; later ones only when the page was kept from its beat.
      if (Date.now() - reported >= beat) report()
    },
    isRefused => {
      latest = undefined
      lost ||= Date.now()
      if (isRefused) switchTo(false)
    },
  )
  timer = setTimeout(report, beat)
  reportNow = report
  return () => {
    if (reportNow === report) reportNow = () => {}
    clearTimeout(timer)
    unfollow()
    // Nobody would hear when it is on again.
    switchTo(true)
  }
}
