import { isSidelined } from './pageLock'
import type { WorkerTask } from './workerWords'

/** Milliseconds after the start in which the line belongs to the first screens. */
const HEAD_START = 3000

/** The address of the running build's first script, which no other build has. */
export const runningScript = document.querySelector<HTMLScriptElement>('script[type=module][src]')?.src ?? ''

/** While developing there is no build to hold, and the worker's other half is taken from its source. */
async function register(): Promise<ServiceWorkerRegistration | undefined> {
  const workers: ServiceWorkerContainer | undefined = navigator.serviceWorker
  return import.meta.env.PROD
    ? workers?.register(new URL('serviceWorker.js', document.baseURI))
    : workers?.register('/src/platform/worker/notifications.ts', { type: 'module', scope: '/' })
}

/** Settles when the worker is active, or has failed to become so. */
function untilSettled(worker: ServiceWorker | null): Promise<void> {
  return new Promise(resolve => {
    const look = () => {
      if (!worker || worker.state === 'activated' || worker.state === 'redundant') resolve()
    }
    worker?.addEventListener('statechange', look)
    look()
  })
}

const newestOf = ({ installing, waiting, active }: ServiceWorkerRegistration) =>
  installing ?? waiting ?? active

/** The registration, once it has an active worker. Nothing where the browser gives none, as without HTTPS. */
export async function findWorker(): Promise<ServiceWorkerRegistration | undefined> {
  const known = await navigator.serviceWorker?.getRegistration().catch(() => undefined)
  const registration = known?.active ? known : await register().catch(() => undefined)
  if (registration && !registration.active) await untilSettled(newestOf(registration))
  return registration?.active ? registration : undefined
}

function ask(worker: ServiceWorker, task: WorkerTask): Promise<boolean> {
  return new Promise(resolve => {
    const { port1, port2 } = new MessageChannel()
    port1.onmessage = ({ data }) => resolve(data)
    worker.postMessage(task, [port2])
  })
}

/** However long that takes. */
const whenIdle = (act: () => void) =>
  'requestIdleCallback' in window ? requestIdleCallback(act, { timeout: 0 }) : act()

/** Files of the build lie in these folders. Without this look, each call to the server would count as a used file. */
const FILE = /\/(assets|CountryFlags)\//

let isHolding = false

/**
 * Has the running build held on the phone: its first screens at once, the rest when the page is idle. A newer build that
 * the server has runs from the next start on, unless that is for a signed update to decide.
 */
export function holdBuild({ awaitsSignedUpdate }: { awaitsSignedUpdate: boolean }): void {
  if (isHolding || !import.meta.env.PROD) return
  isHolding = true
  let isComplete = false
  let wasAsked = false

  // What the page has fetched past the worker. A file that was under way as the worker took over arrives after the
  // worker was told, and may be the driver's language: it is told again.
  const used: string[] = []
  new PerformanceObserver(entries => {
    const passed = (entries.getEntries() as PerformanceResourceTiming[]).filter(
      ({ name, workerStart }) => workerStart === 0 && FILE.test(name) && !used.includes(name),
    )
    used.push(...passed.map(({ name }) => name))
    if (wasAsked && passed.length > 0) whenIdle(complete)
  }).observe({ type: 'resource', buffered: true })

  async function complete(): Promise<void> {
    const worker = (await findWorker())?.active
    if (!worker || isSidelined()) return
    wasAsked = true
    isComplete = await ask(worker, { task: 'complete', running: runningScript, used, awaitsSignedUpdate })
  }

  findWorker().then(registration => registration?.active && ask(registration.active, { task: 'note start' }))
  setTimeout(() => {
    whenIdle(complete)
    navigator.serviceWorker?.addEventListener('controllerchange', () => whenIdle(complete))
    window.addEventListener('online', () => isComplete || whenIdle(complete))
  }, HEAD_START)
}

/** Has a newer build held whole, and run from the next start on. Without a worker each start asks the server anyway. */
export async function chooseBuild(script: string): Promise<void> {
  const registration = import.meta.env.PROD ? await findWorker() : undefined
  if (!registration) return
  await registration.update()
  await untilSettled(newestOf(registration))
  const task = { task: 'choose', script: new URL(script, document.baseURI).href } as const
  if (!registration.active || !(await ask(registration.active, task)))
    throw new Error('The update could not be kept on the phone')
}
