import { onExit } from './application'
import { askServerTime } from './serverClock'

// The phone's own clock is set by its driver and by the network. The page's clock is set by nobody, but may stand still
// while the phone sleeps. Where the two part, the phone's clock was set or the phone has slept. Which of them, the page
// guesses at once, and the server's clock settles.

/** Milliseconds by which they may part for no reason. */
const SLIP = 1000

const lead = () => Date.now() - performance.now()

let lastLead = lead()
let follower: ((by: number) => void) | undefined
/** By how much the phone's clock was set since the page began. */
let setBy = 0
let wasHidden = document.hidden
/** When the first doubt arose, by the clock as it is now. Of the time before the page began the page knows nothing. */
let doubt: number | undefined = Date.now()

function look(): void {
  const by = lead() - lastLead
  if (Math.abs(by) < SLIP) return
  lastLead += by
  // No sleep turns a clock back, and a phone that shows the page is awake.
  const isSet = by < 0 || !wasHidden
  if (isSet && doubt !== undefined) doubt += by
  doubt ??= Date.now()
  if (!isSet) return
  setBy += by
  follower?.(by)
}

/** Tells by how many milliseconds the phone's clock was set: within a second, and before `phoneTime` tells the new time. */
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
 * The phone's time in milliseconds since the epoch, for whatever is kept to be compared with a later time. Ask for it
 * before reading what is kept, which moves along when the clock was set.
 */
export function phoneTime(): number {
  look()
  return Date.now()
}

/** Milliseconds that run on evenly whoever sets the phone's clock. They mean nothing to another page. */
export function steadyTime(): number {
  look()
  return Date.now() - setBy
}

/** The lead that the application keeps over a reload. */
let keptLead: () => number | undefined = () => undefined

/** Has `serverTime` go by what is kept of the phone's lead over the server. */
export function readLeadFrom(read: typeof keptLead): void {
  keptLead = read
}

/** The server's time in milliseconds since the epoch, as far as the phone knows it: its own clock may be wrong. */
export function serverTime(): number {
  const now = phoneTime()
  return now - Math.round(keptLead() ?? 0)
}

export const clockDoubt = {
  /** What was noted before this time may have been noted before the clock was set; nothing when there is no doubt. */
  since(): number | undefined {
    look()
    return doubt
  },
  end(): void {
    doubt = undefined
  },
}

async function compare(): Promise<number> {
  const asked = phoneTime()
  const leadThen = lastLead
  const time = await askServerTime()
  const answered = phoneTime()
  return lastLead === leadThen ? (asked + answered) / 2 - time : compare()
}

let comparison: Promise<number> | undefined

/** By how many milliseconds the phone's clock is ahead of the server's. */
export function aheadOfServer(): Promise<number> {
  comparison ??= compare().finally(() => {
    comparison = undefined
  })
  return comparison
}
