import { onExit } from './application'

/** Runs the timer in a worker, because the browser delays the timers of a hidden page by up to a minute. */
function startWorker(ms: number, beat: () => void): () => void {
  const script = URL.createObjectURL(new Blob([`setInterval(() => postMessage(0), ${ms})`]))
  const worker = new Worker(script)
  URL.revokeObjectURL(script)
  worker.onmessage = beat
  return () => worker.terminate()
}

const beating = new Set<() => void>()

/**
 * Calls `tick` every `ms` milliseconds, also in the background. If the page was held up, it makes up for all missed
 * calls at once. But the page's clock may stop while the phone sleeps, and that time is not made up for. Returns a
 * function that stops it.
 */
export function startBackgroundTimer(ms: number, tick: () => void): () => void {
  let due = performance.now() + ms
  const beat = () => {
    while (beating.has(stopThis) && performance.now() >= due) {
      due += ms
      tick()
    }
  }
  // Two timers run side by side; the one that fires first makes the call.
  const interval = setInterval(beat, ms)
  const endWorker = startWorker(ms, beat)
  const stopThis = () => {
    beating.delete(stopThis)
    clearInterval(interval)
    endWorker()
  }
  beating.add(stopThis)
  return stopThis
}

onExit(() => {
  for (const stopBeat of beating) stopBeat()
})
