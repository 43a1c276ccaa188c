import { canReachServer } from './reachability'
import { reloadWhenFree } from './reload'

/** Milliseconds for which a page that began with a reload is left alone. */
const LEAST_LIFE = 60_000

/** What browsers say if a script did not load. Chrome also names the script. An error within a script reads otherwise. */
const LOST = /(?:dynamically imported module: (\S+)|importing a module script failed)/i

function isTooYoung(): boolean {
  const [start] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[]
  return start?.type === 'reload' && performance.now() < LEAST_LIFE
}

/** Browsers that do not name the script never load it again. */
const loadsAgain = async (script: string | undefined): Promise<boolean> =>
  !!script &&
  import(/* @vite-ignore */ script).then(
    () => true,
    () => false,
  )

let isLooking = false

async function mend(error: unknown): Promise<void> {
  const lost = LOST.exec(String(error))
  if (!lost || isLooking || isTooYoung()) return
  isLooking = true
  if ((await canReachServer()) && !(await loadsAgain(lost[1]))) await reloadWhenFree()
  isLooking = false
}

/**
 * If a script has failed to load once, as in a dead spot, many browsers refuse it until the page reloads. So the page does
 * that, if the server can be reached and the script still fails. The build tells of each `import()` that fails, and code
 * that needs the script tries again.
 */
export function replaceLostScripts(): void {
  window.addEventListener('vite:preloadError', event => {
    mend((event as Event & { payload: unknown }).payload)
  })
}
