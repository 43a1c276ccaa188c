const running = new Set<number>()
let waiting: (() => void)[] = []
let lastHandle = 0

/**
 * The number of frames to wait. A navigator first draws a new screen, and announces its transition only two frames later.
 */
const FRAMES_AHEAD = 3

/**
 * Runs the waiting tasks a few frames later, unless a transition has begun by then. A hidden page draws no frames, so
 * there it does not wait.
 */
function runWaiting(framesAhead = document.hidden ? 0 : FRAMES_AHEAD): void {
  if (framesAhead > 0) {
    requestAnimationFrame(() => runWaiting(framesAhead - 1))
    return
  }
  setTimeout(() => {
    if (running.size > 0) return
    const ready = waiting
    waiting = []
    for (const run of ready) run()
  })
}

/** Delays tasks until no transition between screens is running. The navigators announce when theirs begin and end. */
export const InteractionManager = {
  createInteractionHandle(): number {
    lastHandle += 1
    running.add(lastHandle)
    return lastHandle
  },

  clearInteractionHandle(handle: number): void {
    running.delete(handle)
    runWaiting()
  },

  runAfterInteractions(task?: () => unknown) {
    let isWanted = true
    const done = new Promise<void>(resolve => waiting.push(resolve)).then(() => isWanted && task?.())
    runWaiting()
    return {
      // biome-ignore lint/suspicious/noThenProperty: react-native's own shape
      then: done.then.bind(done),
      done: done.then.bind(done),
      cancel() {
        isWanted = false
      },
    }
  },
}
