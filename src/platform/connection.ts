import { steadyTime } from './phoneClock'
import { pauseBefore } from './reachability'

// While an iPhone sleeps, it may end what stands behind the databases of a page. From then on neither the page nor any
// worker that it starts gets at them. But an empty frame in the page does, with all that is stored, and so do the workers
// that this frame starts.

/** The page, or a frame in it. */
export type Scope = Window & typeof globalThis

/** Milliseconds that an answer may take. */
const LONGEST_ANSWER = 5000
const LOOK = 250

/**
 * Passes an answer on, and rejects if it takes too long. Only time in which the page runs counts: while it is frozen or
 * busy, the answer may be waiting.
 */
export function inTime<Answer>(answer: Promise<Answer>, limit = LONGEST_ANSWER): Promise<Answer> {
  return new Promise((resolve, reject) => {
    let left = limit / LOOK
    const timer = setInterval(() => {
      left--
      if (left > 0) return
      clearInterval(timer)
      reject(new Error('The storage does not answer'))
    }, LOOK)
    answer.finally(() => clearInterval(timer)).then(resolve, reject)
  })
}

/** The phone has no room left, so a new connection would not help. */
const isFull = (error: unknown) => Object(error).name === 'QuotaExceededError'

/**
 * A connection to what the phone stores for the page. It is opened when it is first used, and anew if something fails
 * through it.
 */
export function createConnection<Link extends { close(): void }>(open: (scope: Scope) => Promise<Link>) {
  type Connection = { link: Promise<Link>; onClose: Set<() => void> }
  let frame: HTMLIFrameElement | undefined
  let current: Connection | undefined
  /** How many frames in a row have not helped, and the `steadyTime` before which no other one is tried. */
  let failures = 0
  let nextFrame = 0

  const connect = (): Connection => ({
    link: open((frame?.contentWindow ?? window) as Scope),
    onClose: new Set(),
  })

  /**
   * Does something through a connection, and rejects at once if that is closed meanwhile. A race against a promise for its
   * end would do the same, but that promise would keep all results for as long as the connection lasts.
   */
  const workThrough = <Result>({ link, onClose }: Connection, work: (link: Link) => Promise<Result>) =>
    new Promise<Result>((resolve, reject) => {
      const breakOff = () => reject(new Error('The connection is opened anew'))
      onClose.add(breakOff)
      link
        .then(work)
        .finally(() => onClose.delete(breakOff))
        .then(resolve, reject)
    })

  /** Has the next use open the connection again. What waits for an answer begins anew, in the same order. */
  function close(): void {
    current?.link.then(
      link => link.close(),
      () => {},
    )
    for (const breakOff of current?.onClose ?? []) breakOff()
    current = undefined
  }

  function takeNewFrame(): void {
    frame?.remove()
    frame = document.createElement('iframe')
    frame.hidden = true
    document.body.append(frame)
  }

  /**
   * Does something through the connection. If that fails, or another failure has ended the connection, it is done once more:
   * so it must be something that may happen twice.
   */
  async function use<Result>(work: (link: Link) => Promise<Result>, isRepeated = false): Promise<Result> {
    current ??= connect()
    const used = current
    try {
      const result = await workThrough(used, work)
      failures = 0
      return result
    } catch (error) {
      if (used !== current) return use(work, isRepeated)
      if (isFull(error)) throw error
      close()
      if (isRepeated) nextFrame = steadyTime() + pauseBefore(failures++)
      if (steadyTime() < nextFrame) throw error
      takeNewFrame()
      return use(work, true)
    }
  }

  return { use, close }
}
