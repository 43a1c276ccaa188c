import { onExit } from './application'
import { isTouching } from './hands'
import { canReachServer } from './reachability'
import { restartApp } from './restartApp'

/** Milliseconds between two looks whether the page may reload by itself. */
const LOOK = 1000

let isHarmless = () => true
let free: Promise<void> | undefined

/** Sets the rule for all reloads that the page decides on itself. */
export function setReloadRule(rule: typeof isHarmless): void {
  isHarmless = rule
}

// A browser may freeze a hidden page while it still starts, and then it would hear of no request.
const mayReload = () => !document.hidden && !isTouching() && isHarmless()

/** Without a service worker, a reload in a dead spot would leave the driver with an empty page. */
const canStart = async () => !!navigator.serviceWorker?.controller || canReachServer()

const waitUntilFree = () =>
  new Promise<void>(resolve => {
    let isLooking = false
    async function look(): Promise<void> {
      if (isLooking || !mayReload()) return
      isLooking = true
      const isFree = (await canStart()) && mayReload()
      isLooking = false
      if (!isFree) return
      clearInterval(timer)
      resolve()
    }
    const timer = setInterval(look, LOOK)
    onExit(() => clearInterval(timer))
    look()
  })

/** Resolves as soon as the driver loses nothing by a reload. Each reload that he has not asked for waits for this. */
export function untilFree(): Promise<void> {
  free ??= waitUntilFree().finally(() => {
    free = undefined
  })
  return free
}

/** Reloads the page because nothing else mends it, but not while that would cost the driver anything. */
export const reloadWhenFree = (): Promise<void> => untilFree().then(restartApp)

/**
 * For a page that has just begun and cannot read what the phone has stored: reloads it, since it has nothing to lose yet.
 * Resolves only if the page has begun with a reload already.
 */
export async function startOnceMore(): Promise<void> {
  const [start] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[]
  if (start?.type === 'reload') return
  await reloadWhenFree()
  await new Promise(() => {})
}
