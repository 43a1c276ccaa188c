const running = new Set<number>()
let waiting: (() => void)[] = []
let lastHandle = 0

/** A navigator draws a new screen first, and announces its transition two frames later. */
const FRAMES_AHEAD = 3

/** Later, so that a transition which begins in the same breath is waited for. A hidden page has no frames to count. */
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

/** Puts work off until no transition is under way; the navigators announce theirs. */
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
