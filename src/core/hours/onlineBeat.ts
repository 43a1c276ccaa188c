import { onExit, onLeave } from '#/platform/application'
import { holdLock, readLocks } from '#/platform/pageLock'
import { serverTime, steadyTime } from '#/platform/phoneClock'
import { dropNote, keepNote, noteNames, readNote } from '#/platform/siteNotes'

/** Each page notes its seconds under a name of its own, and holds a lock of that name while the driver is online. */
const PAGE = 'online '
const self = PAGE + Math.random()

/** Seconds. A hidden page is woken once a minute; after a longer pause it slept, and its link was dead. */
const LONGEST_PAUSE = 90

let running: { beat(): void; stop(): void } | undefined

export const isBeating = (): boolean => running !== undefined

/** The server's time jumps where the phone's clock was set, and where it proves wrong. */
function look() {
  const now = serverTime()
  return { second: Math.floor(now / 1000), jumpedBy: now - steadyTime() }
}

/**
 * The server's time, by whose days the hours are booked. The beat sees a jump first. Let nothing be awaited between this
 * and the statement that writes it.
 */
export function unixSeconds(): number {
  running?.beat()
  return look().second
}

/** Unix seconds of the midnight with which the day of a time begins, or one of the days after it. */
export function startOfDay(time: number, daysLater = 0): number {
  const date = new Date(time * 1000)
  return new Date(date.getFullYear(), date.getMonth(), date.getDate() + daysLater).getTime() / 1000
}

const secondOf = (page: string) => Number(readNote(page))
const hasPaused = (page: string) => unixSeconds() - secondOf(page) > LONGEST_PAUSE
const pages = () => noteNames().filter(name => name.startsWith(PAGE))

/** The last second in which the driver is known to have been online, in whichever page; 0 when he never was. */
export const lastOnlineSecond = (): number => Math.max(0, ...pages().map(secondOf))

/** The other pages that have not ended while the driver was online in them. */
async function otherPages(): Promise<string[]> {
  const { held = [] } = (await readLocks()) ?? {}
  return held.map(({ name = '' }) => name).filter(name => name.startsWith(PAGE) && name !== self)
}

/** Whether the driver is online in another page of the application. */
export const isOnlineElsewhere = async (): Promise<boolean> =>
  (await otherPages()).some(page => !hasPaused(page))

/** To be called when their periods are closed. Once the clock is set back, their seconds would lie in the future. */
export async function forgetEndedPages(): Promise<void> {
  const living = [self, ...(await otherPages())]
  for (const page of pages()) if (!living.includes(page)) dropNote(page)
}

/**
 * Notes each second that the driver is online, for a page can end, and a phone sleep, without a farewell.
 * `onBreak` hears of a sleep when it is over: the last second before it, and the first after. Where the time jumped, these
 * are one moment by the old time and by the new.
 */
export function startBeat(onBreak: (from: number, to: number) => void): void {
  if (running) return
  let last = look()
  const beat = () => {
    const before = last
    last = look()
    keepNote(self, String(last.second))
    const jump = Math.round((last.jumpedBy - before.jumpedBy) / 1000)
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

export function stopBeat(): void {
  running?.beat()
  running?.stop()
  running = undefined
}
onExit(stopBeat)
