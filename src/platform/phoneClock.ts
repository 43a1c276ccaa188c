import { onExit } from './application'
import { askServerTime } from './serverClock'

// The driver or the network may set the phone's clock (`Date.now`). Nobody can set the page's clock
// (`performance.now`), but it may stop while the phone sleeps. So if the difference between them changes, either the
// phone's clock was set or the phone has slept. This module guesses at once which it was; a comparison with the
// server's clock then settles it.

/** Milliseconds by which the difference may change without any of these reasons. */
const SLIP = 1000

const difference = () => Date.now() - performance.now()

let lastDifference = difference()
let follower: ((by: number) => void) | undefined
/** Milliseconds by which the phone's clock was set since the page began. */
let setBy = 0
let wasHidden = document.hidden
/**
 * Times kept before this moment are in doubt, because the clock may have been set since. If the clock is set, this
 * moment moves along with it. The doubt begins with the page, which cannot know whether the clock was set while it was
 * closed.
 */
let doubt: number | undefined = Date.now()

function look(): void {
  const by = difference() - lastDifference
  if (Math.abs(by) < SLIP) return
  lastDifference += by
  // The clock was set if it went back, or if the page was visible, because then the phone was awake.
  const isSet = by < 0 || !wasHidden
  if (isSet && doubt !== undefined) doubt += by
  doubt ??= Date.now()
  if (!isSet) return
  setBy += by
  follower?.(by)
}

/**
 * Calls back with the milliseconds by which the phone's clock was set: within a second, and always before `phoneTime`
 * returns the new time.
 */
export function followClock(onSet: (by: number) => void): void {
  follower = onSet
  const timer = setInterval(look, 1000)
  onExit(() => clearInterval(timer))
}

document.addEventListener('visibilitychange', () => {
  look()
  wasHidden = document.hidden
})

/**
 * The phone's time in milliseconds since 1970. Use it for times that are kept and later compared with the phone's time.
 * Call it before you read a kept time: if the clock was set, this call first moves the kept times along.
 */
export function phoneTime(): number {
  look()
  return Date.now()
}

/**
 * Milliseconds that go on evenly even if somebody sets the phone's clock. Compare them only within one page: after a
 * reload they start anew.
 */
export function steadyTime(): number {
  look()
  return Date.now() - setBy
}

/**
 * Reads by how many milliseconds the phone's clock is ahead of the server's. The application keeps that figure over a
 * reload.
 */
let keptLead: () => number | undefined = () => undefined

/** Tells `serverTime` where to read how far the phone's clock is ahead of the server's. */
export function readLeadFrom(read: typeof keptLead): void {
  keptLead = read
}

/** The server's time in milliseconds since 1970, as far as the phone knows it. The phone's own clock may be wrong. */
export function serverTime(): number {
  const now = phoneTime()
  return now - Math.round(keptLead() ?? 0)
}

export const clockDoubt = {
  /**
   * A time that was kept before this moment may be wrong, because the clock may have been set since. `undefined` if there
   * is no doubt.
   */
  since(): number | undefined {
    look()
    return doubt
  },
  end(): void {
    doubt = undefined
  },
}

/** Asks again if the phone's clock was set, or the phone slept, before the answer came. */
async function compare(): Promise<number> {
  const asked = phoneTime()
  const differenceThen = lastDifference
  const time = await askServerTime()
  const answered = phoneTime()
  return lastDifference === differenceThen ? (asked + answered) / 2 - time : compare()
}

let comparison: Promise<number> | undefined

/** Asks the server for its time. Resolves with the milliseconds by which the phone's clock is ahead. */
export function aheadOfServer(): Promise<number> {
  comparison ??= compare().finally(() => {
    comparison = undefined
  })
  return comparison
}
