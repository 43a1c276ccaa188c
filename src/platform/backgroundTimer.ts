import { onExit } from './application'

/** A hidden page's own timers are held back for up to a minute; those of a worker are not. */
function startWorker(ms: number, beat: () => void): () => void {
  const script = URL.createObjectURL(new Blob([`setInterval(() => postMessage(0), ${ms})`]))
  const worker = new Worker(script)
  URL.revokeObjectURL(script)
  worker.onmessage = beat
  return () => worker.terminate()
}

let end: (() => void) | undefined

function stop(): void {
  end?.()
  end = undefined
}

/** The one timer that goes on while the application is in the background. */
export const backgroundTimer = {
  /**
   * Calls `tick` every so many milliseconds, and at once for each time that the phone slept through. It replaces the
   * running timer; what it gives back stops this one only, never its successor.
   */
  start(ms: number, tick: () => void): () => void {
    stop()
    let due = performance.now() + ms
    const beat = () => {
      while (end === stopThis && performance.now() >= due) {
        due += ms
        tick()
      }
    }
    // Both beat; whichever is first calls.
    const interval = setInterval(beat, ms)
    const endWorker = startWorker(ms, beat)
    const stopThis = () => {
      clearInterval(interval)
      endWorker()
    }
    end = stopThis
    return () => {
      if (end === stopThis) stop()
    }
  },

  stop,
}

onExit(stop)
