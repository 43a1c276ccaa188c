import { onExit } from '#/platform/application'

const LAST_SECOND = 'last_online_second'
const LOCK = 'online '
const self = LOCK + Math.random()

/** Seconds. A hidden page is woken once a minute; after a longer pause it slept, and its link was dead. */
const LONGEST_PAUSE = 90

export const unixSeconds = (): number => Math.floor(Date.now() / 1000)

/** The last second in which the driver is known to have been online, in whichever page; 0 when he never was. */
export const lastOnlineSecond = (): number => Number(localStorage.getItem(LAST_SECOND))

type Beat = { end(): void }
let running: Beat | undefined

export const isBeating = (): boolean => running !== undefined

/**
 * Notes each second that the driver is online, for a page can end, and a phone sleep, without a farewell.
 * `onSleep` hears of a sleep when it is over: the last second before it, and the first after.
 */
export function startBeat(onSleep: (from: number, to: number) => void): void {
  if (running) return
  let last = unixSeconds()
  const beat = () => {
    const now = unixSeconds()
    const before = last
    last = now
    localStorage.setItem(LAST_SECOND, String(now))
    if (Math.abs(now - before) > LONGEST_PAUSE) onSleep(before, now)
  }
  beat()
  const timer = setInterval(beat, 1000)
  window.addEventListener('pagehide', beat)
  let letGo = () => {}
  const ended = new Promise<void>(resolve => {
    letGo = resolve
  })
  navigator.locks?.request(self, () => ended)
  running = {
    end() {
      beat()
      clearInterval(timer)
      window.removeEventListener('pagehide', beat)
      letGo()
    },
  }
}

export function stopBeat(): void {
  running?.end()
  running = undefined
}
onExit(stopBeat)

/** Whether the driver is online in another page of the application. */
export async function isOnlineElsewhere(): Promise<boolean> {
  const { held = [] } = (await navigator.locks?.query()) ?? {}
  return held.some(({ name = '' }) => name.startsWith(LOCK) && name !== self)
}
