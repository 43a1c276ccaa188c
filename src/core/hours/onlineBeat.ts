import { onExit } from '#/platform/application'

/** Each page notes its seconds under a name of its own, and holds a lock of that name while the driver is online. */
const PAGE = 'online '
const self = PAGE + Math.random()

/** Seconds. A hidden page is woken once a minute; after a longer pause it slept, and its link was dead. */
const LONGEST_PAUSE = 90

export const unixSeconds = (): number => Math.floor(Date.now() / 1000)

/** Unix seconds of the midnight with which the day of a time begins, or one of the days after it. */
export function startOfDay(time: number, daysLater = 0): number {
  const date = new Date(time * 1000)
  return new Date(date.getFullYear(), date.getMonth(), date.getDate() + daysLater).getTime() / 1000
}

const secondOf = (page: string) => Number(localStorage.getItem(page))
const hasPaused = (page: string) => unixSeconds() - secondOf(page) > LONGEST_PAUSE
const pages = () => Object.keys(localStorage).filter(name => name.startsWith(PAGE))

/** The last second in which the driver is known to have been online, in whichever page; 0 when he never was. */
export const lastOnlineSecond = (): number => Math.max(0, ...pages().map(secondOf))

/** Whether the driver is online in another page of the application. */
export async function isOnlineElsewhere(): Promise<boolean> {
  const { held = [] } = (await navigator.locks?.query()) ?? {}
  return held.some(({ name = '' }) => name.startsWith(PAGE) && name !== self && !hasPaused(name))
}

let stop: (() => void) | undefined

export const isBeating = (): boolean => stop !== undefined

/**
 * Notes each second that the driver is online, for a page can end, and a phone sleep, without a farewell.
 * `onSleep` hears of a sleep when it is over: the last second before it, and the first after.
 */
export function startBeat(onSleep: (from: number, to: number) => void): void {
  if (stop) return
  let last = unixSeconds()
  const beat = () => {
    const now = unixSeconds()
    const before = last
    last = now
    localStorage.setItem(self, String(now))
    if (Math.abs(now - before) > LONGEST_PAUSE) onSleep(before, now)
  }
  beat()
  for (const page of pages().filter(hasPaused)) localStorage.removeItem(page)
  const timer = setInterval(beat, 1000)
  window.addEventListener('pagehide', beat)
  let letGo = () => {}
  const end = new Promise<void>(resolve => {
    letGo = resolve
  })
  navigator.locks?.request(self, () => end)
  stop = () => {
    beat()
    clearInterval(timer)
    window.removeEventListener('pagehide', beat)
    letGo()
  }
}

export function stopBeat(): void {
  stop?.()
  stop = undefined
}
onExit(stopBeat)
