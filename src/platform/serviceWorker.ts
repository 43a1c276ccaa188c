import { untilAllLoaded } from './loadScripts'
import { followVisits, isSidelined } from './pageLock'
import { pauseBeforeFetch } from './pauses'
import type { WorkerTask } from './workerWords'

/**
 * Milliseconds after the start during which nothing is loaded ahead, so that the first screens have the connection for
 * themselves.
 */
const HEAD_START = 3000
/** Milliseconds that a page has to start before a newer worker takes over. */
const LEAST_START = 2500

/** The address of the running build's first script, by which builds are told apart. */
export const runningScript = document.querySelector<HTMLScriptElement>('script[type=module][src]')?.src ?? ''

/**
 * During development there is no build to keep on the phone, so only the worker's part for notifications runs, from its
 * source.
 */
async function register(): Promise<ServiceWorkerRegistration | undefined> {
  const workers: ServiceWorkerContainer | undefined = navigator.serviceWorker
  return import.meta.env.PROD
    ? workers?.register(new URL('serviceWorker.js', document.baseURI))
    : workers?.register('/src/platform/worker/notifications.ts', { type: 'module', scope: '/' })
}

/** Resolves when the worker is in this state, or will never be. */
function untilIn(state: ServiceWorkerState, worker: ServiceWorker | null): Promise<void> {
  return new Promise(resolve => {
    const look = () => {
      if (!worker || worker.state === state || worker.state === 'redundant') resolve()
    }
    worker?.addEventListener('statechange', look)
    look()
  })
}

const newestOf = ({ installing, waiting, active }: ServiceWorkerRegistration) =>
  installing ?? waiting ?? active

/**
 * Registers the worker if needed, and resolves when it is active. `undefined` if the browser allows no worker, as without
 * HTTPS.
 */
export async function findWorker(): Promise<ServiceWorkerRegistration | undefined> {
  const known = await navigator.serviceWorker?.getRegistration().catch(() => undefined)
  const registration = known?.active ? known : await register().catch(() => undefined)
  if (registration && !registration.active) await untilIn('activated', newestOf(registration))
  return registration?.active ? registration : undefined
}

function ask(worker: ServiceWorker, task: WorkerTask): Promise<boolean> {
  return new Promise(resolve => {
    const { port1, port2 } = new MessageChannel()
    port1.onmessage = ({ data }) => resolve(data)
    worker.postMessage(task, [port2])
  })
}

/**
 * Runs an action when the page has nothing else to do. 0 means that it may wait for any time; without it, a limit set in
 * `phone/renderListScroll.tsx` would count.
 */
const whenIdle = (act: () => void) =>
  'requestIdleCallback' in window ? requestIdleCallback(act, { timeout: 0 }) : act()

/** The folders with the build's files. The browser also lists the calls to the server, and those are no files to keep. */
const FILE = /\/(assets|CountryFlags)\//

/**
 * Has a newer worker take over once no page loses anything by that. Another page may just have opened, because that is when
 * browsers look for a newer worker.
 */
async function takeNewer(registration: ServiceWorkerRegistration): Promise<void> {
  const newer = registration.installing ?? registration.waiting
  if (!newer) return
  await untilIn('installed', newer)
  await new Promise(resolve => setTimeout(resolve, LEAST_START))
  await untilAllLoaded()
  if (!isSidelined()) ask(newer, { task: 'note start' })
}

let isHolding = false

/**
 * Has the service worker keep the running build on the phone: the first screens at once, the rest when the page is idle.
 * If the server has a newer build, that one runs from the next start on. With signed updates it does so only after a
 * signed notice.
 */
export function holdBuild({ awaitsSignedUpdate }: { awaitsSignedUpdate: boolean }): void {
  if (isHolding || !import.meta.env.PROD) return
  isHolding = true
  let isComplete = false
  let wasAsked = false
  let repeats = 0
  let retry: ReturnType<typeof setTimeout> | undefined

  // The files that the page has loaded without the worker. A file that was still loading when the worker took over
  // arrives after the worker got this list. It may be the driver's language, so the worker then gets the list again.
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
    if (isSidelined()) return
    wasAsked = !!worker
    const task = { task: 'complete', running: runningScript, used, awaitsSignedUpdate } as const
    isComplete = !!worker && (await ask(worker, task))
    clearTimeout(retry)
    if (isComplete) return
    // The phone may have no room, which nobody mends soon.
    retry = setTimeout(() => whenIdle(complete), pauseBeforeFetch(repeats++))
  }

  const noteStart = () =>
    findWorker().then(
      registration => registration?.active && ask(registration.active, { task: 'note start' }),
    )
  // A build that freezes soon after its splash must give way to a repaired one. So a start counts as good only once the page
  // asks for the newest build. If the driver often leaves sooner, the worker chooses that build itself, which does no harm.
  // With signed updates it must not, so there the splash is enough.
  if (awaitsSignedUpdate) noteStart()
  findWorker().then(registration => {
    registration?.addEventListener('updatefound', () => takeNewer(registration))
    if (registration) takeNewer(registration)
  })
  // The worker counts the start of another page, too, but that page gets to no splash while this one works.
  followVisits(noteStart)
  setTimeout(() => {
    whenIdle(() => {
      noteStart()
      complete()
    })
    navigator.serviceWorker?.addEventListener('controllerchange', () => whenIdle(complete))
    window.addEventListener('online', () => isComplete || whenIdle(complete))
  }, HEAD_START)
}

/**
 * Resolves once the newest worker is active. Without a worker there is nothing to wait for. Call this before files of a newer
 * build are loaded: an earlier worker would only pass such a request on, without a time limit, and could not be replaced
 * until it is answered.
 */
export async function renewWorker(): Promise<ServiceWorkerRegistration | undefined> {
  const registration = import.meta.env.PROD ? await findWorker() : undefined
  await registration?.update()
  if (registration) await untilIn('activated', newestOf(registration))
  return registration
}

/**
 * Has the worker load a newer build completely and run it from the next start on. Without a worker there is nothing to
 * do: each start then asks the server for its newest build.
 */
export async function chooseBuild(script: string): Promise<void> {
  const registration = await renewWorker()
  if (!registration) return
  const task = { task: 'choose', script: new URL(script, document.baseURI).href } as const
  if (!registration.active || !(await ask(registration.active, task)))
    throw new Error('The update could not be kept on the phone')
}
