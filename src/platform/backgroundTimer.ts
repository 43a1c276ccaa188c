import { onExit } from './application'

/** A hidden page's own timers are held back for up to a minute; those of a worker are not. */
function startWorker(ms: number, beat: () => void): () => void {
  const script = URL.createObjectURL(new Blob([`setInterval(() => postMessage(0), ${ms})`]))
  const worker = new Worker(script)
  URL.revokeObjectURL(script)
  worker.onmessage = beat
  return () => worker.terminate()
}

const beating = new Set<() => void>()

/**
 * Calls `tick` every so many milliseconds, in the background too, and at once for each time that the phone slept
 * through. What it gives back stops it.
 */
export function startBeat(ms: number, tick: () => void): () => void {
  let due = performance.now() + ms
  const beat = () => {
    while (beating.has(stopThis) && performance.now() >= due) {
      due += ms
      tick()
    }
  }
  // Both beat; whichever is first calls.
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
