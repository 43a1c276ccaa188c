// Keeps the application's files on the phone, so that it starts without a network.
//
// The browser replaces the service worker whenever it likes, so the worker's version cannot decide which build runs. The
// newest worker takes over as soon as no page is starting. It serves the files of every build that is still needed, and
// starts the chosen build. If updates are signed, the page chooses it. Otherwise the worker does, as soon as it has all
// files of a newer build.
import { createPartialResponse } from 'workbox-range-requests'
import { registerRoute } from 'workbox-routing'
import { CacheFirst } from 'workbox-strategies'
import type { BuildFile, WorkerTask } from '#/platform/workerWords'

declare const self: ServiceWorkerGlobalScope & { __WB_MANIFEST: BuildFile[] }

type Build = readonly BuildFile[]

const FILES = 'files'
const NOTES = 'notes'
/**
 * After so many starts in a row that no page has called good, the build is taken for broken. It could not even look for an
 * update, so the worker chooses the newest build itself.
 */
const MOST_SILENT_STARTS = 3
const FILES_AT_ONCE = 3
/**
 * Milliseconds after which a request for a file is given up. A line may fall silent without an error, and would then keep
 * all other files waiting, and one of the browser's few connections.
 */
const LONGEST_LOADING = 180_000
/** Milliseconds after which a newer worker looks itself whether it may take over. */
const BETWEEN_LOOKS = 20_000

const { scope } = self.registration
const own: Build = self.__WB_MANIFEST
const folders = new Set(own.map(({ url }) => url.split('/')[0]))

const addressOf = ({ url }: BuildFile) => new URL(url, scope).href
const keyOf = (file: BuildFile) => `${addressOf(file)}?${encodeURIComponent(file.integrity)}`
const startsWith = (build: Build, script: string) =>
  build.some(file => file.isEntry && addressOf(file) === script)

/**
 * The path of an address relative to the application, without the query. `undefined` if the address is not part of the
 * application.
 */
const pathOf = ({ origin, pathname }: URL) =>
  (origin + pathname).startsWith(scope) ? decodeURI((origin + pathname).slice(scope.length)) : undefined

/** An address without the hash in the file's name, which differs between builds. */
const stemOf = (address: string) => address.replace(/(-[\w-]{8})?(\.\w+)(\?.*)?$/, '$2')

async function readNote<Note>(name: string): Promise<Note | undefined> {
  return (await caches.match(name, { cacheName: NOTES }))?.json()
}

const writeNote = async (name: string, note: unknown) =>
  (await caches.open(NOTES)).put(name, Response.json(note))

/**
 * First the chosen build, then those that an open page may still run. Only the active worker reads and writes this list.
 */
let kept: Promise<Build[]> | undefined

function keptBuilds(): Promise<Build[]> {
  kept ??= readNote<Build[]>('builds').then(builds => builds ?? [own])
  return kept
}

async function keep(builds: Build[]): Promise<void> {
  kept = Promise.resolve(builds)
  await writeNote('builds', builds)
}

const cacheFirst = new CacheFirst({
  cacheName: FILES,
  matchOptions: { ignoreVary: true },
  plugins: [{ cacheKeyWillBeUsed: async ({ params }) => keyOf(params) }],
})

/**
 * Returns two promises: the reply, and that it is stored. The browser checks that the content is exactly that of the
 * build.
 */
function fetchFile(file: BuildFile, event: ExtendableEvent) {
  // Outside `assets/`, a file keeps its address when its content changes.
  const cache = file.url.startsWith('assets/') ? 'default' : 'no-cache'
  const signal = AbortSignal.timeout(LONGEST_LOADING)
  const request = new Request(addressOf(file), { integrity: file.integrity, cache, signal })
  return cacheFirst.handleAll({ event, request, params: file } as Parameters<CacheFirst['handleAll']>[0])
}

async function loadMissing(files: Build, event: ExtendableEvent): Promise<void> {
  const held = new Set((await (await caches.open(FILES)).keys()).map(({ url }) => url))
  const missing = files.filter(file => !held.has(keyOf(file))).values()
  const fetchInTurn = async () => {
    for (const file of missing) await Promise.all(fetchFile(file, event))
  }
  await Promise.all(Array.from({ length: FILES_AT_ONCE }, fetchInTurn))
}

let holding = Promise.resolve()

/**
 * Loads the missing files, only a few at a time: that is fast enough for small files, and leaves half of the browser's
 * connections for the driver's work. A page may ask again while they load, and an iPhone's does so a dozen times. So each
 * call waits for the one before it, or it would load the same files once more.
 */
function hold(files: Build, event: ExtendableEvent): Promise<void> {
  const load = () => loadMissing(files, event)
  holding = holding.then(load, load)
  return holding
}

/**
 * Loads all files that a build needs. Of languages, flags and fonts it needs only those that this phone has used, in any
 * build.
 */
async function holdWhole(build: Build, event: ExtendableEvent, used: string[] = []): Promise<void> {
  const held = await (await caches.open(FILES)).keys()
  const stems = new Set([...used, ...held.map(({ url }) => url)].map(stemOf))
  const isUsed = (file: BuildFile) => file.held === 'used' && stems.has(stemOf(addressOf(file)))
  await hold([...build.filter(isUsed), ...build.filter(file => file.held !== 'used')], event)
}

/** Has this worker's own build run from the next start on. */
async function chooseOwn(event: ExtendableEvent): Promise<void> {
  await holdWhole(own, event)
  const text = JSON.stringify(own)
  await keep([own, ...(await keptBuilds()).filter(build => JSON.stringify(build) !== text)])
}

/**
 * Deletes the files of builds no longer needed. Only one page works, so three builds are enough: the chosen one, the
 * newest, and the one that this page runs.
 */
async function forgetAllBut(running: string): Promise<void> {
  const builds = (await keptBuilds()).filter((build, at) => at === 0 || startsWith(build, running))
  await keep(builds)
  const needed = new Set([own, ...builds].flat().map(keyOf))
  const cache = await caches.open(FILES)
  const keys = await cache.keys()
  // Delete nothing while a newer worker is being installed: this one does not know which files that one has stored.
  if (self.registration.installing || self.registration.waiting) return
  for (const key of keys) if (!needed.has(key.url)) await cache.delete(key)
}

async function perform(task: WorkerTask, event: ExtendableEvent): Promise<void> {
  if (task.task === 'note start') {
    await writeNote('silent starts', 0)
    return self.skipWaiting()
  }
  if (task.task === 'take over') return self.skipWaiting()
  if (task.task === 'choose') {
    if (!startsWith(own, task.script)) throw new Error('This worker is of another build')
    return chooseOwn(event)
  }
  const running = [...(await keptBuilds()), own].find(build => startsWith(build, task.running))
  // The server may no longer have the missing files of an old build. That must not keep a newer build from being chosen.
  const [holding] = await Promise.allSettled([running && holdWhole(running, event, task.used)])
  if (!task.awaitsSignedUpdate || startsWith(own, task.running)) await chooseOwn(event)
  await forgetAllBut(task.running)
  if (holding.status === 'rejected') throw holding.reason
}

/**
 * Answers a request with a file of a build. It goes to the network if no build has the file, or if the server has another
 * version of it by now.
 */
async function answer(path: string | undefined, request: Request, event: ExtendableEvent): Promise<Response> {
  try {
    const builds = [...(await keptBuilds()), own]
    const file = builds.flat().find(({ url }) => url === path)
    if (!file) return fetch(request)
    const [answering, holding] = fetchFile(file, event)
    holding.catch(() => {})
    const response = await answering
    return request.headers.has('range') ? createPartialResponse(request, response) : response
  } catch {
    return fetch(request)
  }
}

const readSilentStarts = async () => (await readNote<number>('silent starts')) ?? 0

async function countStart(event: ExtendableEvent): Promise<void> {
  const starts = (await readSilentStarts()) + 1
  await writeNote('silent starts', starts)
  if (starts <= MOST_SILENT_STARTS) return
  // No page will tell the newer worker anything, and the browser may have ended that worker with its timer.
  const task: WorkerTask = { task: 'take over' }
  self.registration.waiting?.postMessage(task)
  await chooseOwn(event)
}

registerRoute(
  ({ url, request }) => request.mode === 'navigate' && ['', 'index.html'].includes(pathOf(url) ?? '/'),
  ({ request, event }) => {
    event.waitUntil(countStart(event))
    return answer('index.html', request, event)
  },
)

registerRoute(
  ({ url }) => folders.has(pathOf(url)?.split('/')[0]),
  ({ url, request, event }) => answer(pathOf(url), request, event),
)

/** TypeScript does not know `addRoutes` yet, and not every browser has it. */
type InstallEvent = ExtendableEvent & { addRoutes?(rule: object): Promise<void> }

/**
 * Has the browser send all calls to the server without asking the worker, if it can. Otherwise each call would wait until
 * the worker has started, and would keep an old worker running that should be replaced.
 */
function leaveRestToNetwork(event: InstallEvent): void {
  const patterns = ['', ...[...folders].map(folder => `${folder}*`)]
  const files = patterns.map(pattern => ({ urlPattern: new URL(pattern, scope).href }))
  event.addRoutes?.({ condition: { not: { or: files } }, source: 'network' })
}

/**
 * Safari loses what a page is loading while another worker takes over, and a page that is just starting would then wait for
 * ever. So a newer worker waits until a page says that it has started, or until the application is closed. Pages of
 * earlier builds say so only to the worker that they have, which notes it.
 */
async function takeOver(): Promise<void> {
  const starts = await readSilentStarts()
  if (starts === 0 || starts > MOST_SILENT_STARTS) return self.skipWaiting()
  setTimeout(takeOver, BETWEEN_LOOKS)
}

self.addEventListener('install', event => {
  leaveRestToNetwork(event)
  const first = own.filter(({ held }) => held === 'first')
  event.waitUntil(hold(first, event).then(() => setTimeout(takeOver, BETWEEN_LOOKS)))
})

self.addEventListener('activate', event =>
  event.waitUntil(
    keptBuilds()
      .then(keep)
      .then(() => self.clients.claim()),
  ),
)

self.addEventListener('message', event => {
  const reply = (isDone: boolean) => event.ports[0]?.postMessage(isDone)
  event.waitUntil(
    perform(event.data, event).then(
      () => reply(true),
      () => reply(false),
    ),
  )
})
