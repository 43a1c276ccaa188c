import { onExit, onLeave } from '#/platform/application'
import { holdLock, readLocks } from '#/platform/pageLock'
import { serverTime, steadyTime } from '#/platform/phoneClock'
import { dropNote, keepNote, noteNames, readNote } from '#/platform/siteNotes'

/**
 * While the driver is online, each page records the current second in a note with a name of its own, and holds a lock of
 * the same name. The names begin with this.
 */
const PAGE = 'online '
const self = PAGE + Math.random()

/**
 * Seconds. The timers of a hidden page run at least once a minute. After a longer pause the phone was asleep, and the
 * live link was dead.
 */
const LONGEST_PAUSE = 90

let running: { beat(): void; stop(): void } | undefined

export const isBeating = (): boolean => running !== undefined

/**
 * The server's time as known now, and how far it is ahead of `steadyTime`. If that changes, the server's time has
 * jumped: the phone's clock was set, or a comparison with the server has shown that the clock is wrong.
 */
function look() {
  const now = serverTime()
  return { second: Math.floor(now / 1000), aheadOfSteady: now - steadyTime() }
}

/**
 * The server's time in Unix seconds, because the hours are booked on the server's days. Before it returns, periods are
 * adjusted to any jump of the time. So do not `await` anything between this call and the statement that writes the
 * time.
 */
export function unixSeconds(): number {
  running?.beat()
  return look().second
}

/** The midnight at which the day of `time` begins, or a day some days later. All in Unix seconds. */
export function startOfDay(time: number, daysLater = 0): number {
  const date = new Date(time * 1000)
  return new Date(date.getFullYear(), date.getMonth(), date.getDate() + daysLater).getTime() / 1000
}

const secondOf = (page: string) => Number(readNote(page))
const hasPaused = (page: string) => unixSeconds() - secondOf(page) > LONGEST_PAUSE
const pages = () => noteNames().filter(name => name.startsWith(PAGE))

/** The last Unix second in which the driver is known to have been online, in any page. 0 if he never was. */
export const lastOnlineSecond = (): number => Math.max(0, ...pages().map(secondOf))

/** The other pages that are still open, and in which the driver is online. */
async function otherPages(): Promise<string[]> {
  const { held = [] } = (await readLocks()) ?? {}
  return held.map(({ name = '' }) => name).filter(name => name.startsWith(PAGE) && name !== self)
}

/** Whether the driver is online in another page of the application. */
export const isOnlineElsewhere = async (): Promise<boolean> =>
  (await otherPages()).some(page => !hasPaused(page))

/**
 * Deletes the notes of pages that have ended. Call it when their periods are closed. If the notes stayed and the clock
 * was set back, their seconds would lie in the future.
 */
export async function forgetEndedPages(): Promise<void> {
  const living = [self, ...(await otherPages())]
  for (const page of pages()) if (!living.includes(page)) dropNote(page)
}

/**
 * Records each second in which the driver is online, because a page may end and a phone may fall asleep without warning.
 * `onBreak` is called after each sleep, with the last second before it and the first one after it. It is also called
 * after a jump of the time, with the same moment by the old and by the new time.
 */
export function startOnlineBeat(onBreak: (from: number, to: number) => void): void {
  if (running) return
  let last = look()
  const beat = () => {
    const before = last
    last = look()
    keepNote(self, String(last.second))
    const jump = Math.round((last.aheadOfSteady - before.aheadOfSteady) / 1000)
    const oldTime = last.second - jump
    const hasSlept = oldTime - before.second > LONGEST_PAUSE
    if (hasSlept || jump !== 0) onBreak(hasSlept ? before.second : oldTime, last.second)
  }
  beat()
  const timer = setInterval(beat, 1000)
  const stopListening = onLeave(beat)
  const letGo = holdLock(self)
  const stop = () => {
    clearInterval(timer)
    stopListening()
    letGo()
  }
  running = { beat, stop }
}

export function stopOnlineBeat(): void {
  running?.beat()
  running?.stop()
  running = undefined
}
onExit(stopOnlineBeat)
