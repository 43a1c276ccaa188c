import { afterEach, expect, test, vi } from 'vitest'
import { openTestPage } from '../../phone/testing/openTestPage'
import { openDatabase } from './database'

// The database's program is large, and this may be its first use.
vi.setConfig({ testTimeout: 120_000 })

const FILE = 'test.sqlite'
const SCHEMA = 'CREATE TABLE IF NOT EXISTS stops (place TEXT, at REAL)'

const openPage = async () => {
  const { module, ...page } = await openTestPage<typeof import('./database')>(
    new URL('./database.ts', import.meta.url).href,
  )
  return { ...page, database: module.openDatabase(FILE, SCHEMA) }
}

const add = (place: string) => ['INSERT INTO stops VALUES (?1, ?2)', place, 1.5] as const
const places = (like: string) => ['SELECT place FROM stops WHERE place LIKE ?1 ORDER BY rowid', like] as const
const find = async (like: string, { run } = openDatabase(FILE, SCHEMA)) =>
  (await run(places(like))).map(row => row.place)

test('rows survive a restart', async () => {
  const first = await openPage()
  await first.database.run(add("kept O'Hara"))
  first.close()
  const next = await openPage()
  expect(await next.database.run(['SELECT * FROM stops WHERE place LIKE ?1', 'kept %'])).toEqual([
    { place: "kept O'Hara", at: 1.5 },
  ])
  next.close()
})

test('kept statements reach the file in their order, even if the page ends at once', async () => {
  const first = await openPage()
  for (const place of ['left 1', 'left 2', 'left 3']) first.database.keep(add(place))
  first.close()
  expect(await find('left %')).toEqual(['left 1', 'left 2', 'left 3'])
})

test('kept statements reach the file in their order, even if the clock is set back between them', async () => {
  let time = Date.now()
  for (const places of [['set 1', 'set 2'], ['set 3']]) {
    const { page, database, close } = await openPage()
    vi.spyOn(page.Date, 'now').mockImplementation(() => {
      time -= 3_600_000
      return time
    })
    // The page ends before its worker can run anything.
    vi.spyOn(page.Worker.prototype, 'postMessage').mockImplementation(() => {})
    for (const place of places) database.keep(add(place))
    close()
  }
  expect(await find('set %')).toEqual(['set 1', 'set 2', 'set 3'])
})

test('a statement is not run twice if the page ended before it learned that it was done', async () => {
  const first = await openPage()
  const remove = vi.spyOn(first.page.Storage.prototype, 'removeItem').mockImplementation(() => {})
  await first.database.keep(add('once'))
  expect(remove).toHaveBeenCalledOnce()
  first.close()
  expect(await find('once')).toEqual(['once'])
  expect(Object.keys(localStorage).filter(name => name.startsWith(FILE))).toEqual([])
})

test('two pages can use the file at the same time', async () => {
  const pages = await Promise.all([openPage(), openPage()])
  await Promise.all(
    [1, 2, 3].flatMap(turn =>
      pages.map(({ database }, page) => database.keep(add(`turn ${turn} of ${page}`))),
    ),
  )
  expect(await find('turn %', pages[0]?.database)).toHaveLength(6)
  for (const page of pages) page.close()
})

/** A worker that runs the text of a script before its own. */
const workerAfter = (text: string) =>
  class extends Worker {
    constructor(script: URL, options: WorkerOptions) {
      const imports = [`data:text/javascript,${encodeURIComponent(text)}`, script]
      const lines = imports.map(one => `import ${JSON.stringify(one)}\n`)
      super(URL.createObjectURL(new Blob(lines, { type: 'text/javascript' })), options)
    }
  }

class Missing extends Worker {
  constructor() {
    super('/no/such/script.js')
  }
}

class Dead extends Worker {
  override postMessage = () => {}
}

const NO_SQLITE = 'self.fetch = XMLHttpRequest.prototype.send = () => { throw new TypeError("No network") }'

/** The last column has the milliseconds after which nobody waits for an answer any more. */
const faults = [
  ['does not load', Missing, 0],
  ['cannot load SQLite', workerAfter(NO_SQLITE), 0],
  ['is dead', Dead, 30_000],
] as const

const passTime = async (milliseconds: number) => {
  if (milliseconds) await vi.advanceTimersByTimeAsync(milliseconds)
}

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
})

test.each(faults)(
  "if the page's worker %s, one of a frame does the work in its order",
  async (fault, Faulty, time) => {
    vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
    vi.stubGlobal('Worker', Faulty)
    const database = openDatabase(FILE, SCHEMA)
    const [first, second, third] = [1, 2, 3].map(number => `${fault}: ${number}`)
    const work = [
      database.keep(add(`${first}`)),
      database.run(add(`${second}`)),
      database.keep(add(`${third}`)),
    ]
    await passTime(time)
    await Promise.all(work)
    expect(await find(`${fault}%`, database)).toEqual([first, second, third])
  },
)

test.each(faults)('if each worker %s, a later one first runs what was kept', async (fault, Faulty, time) => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
  vi.stubGlobal('Worker', Faulty)
  const frames = vi.spyOn(HTMLIFrameElement.prototype, 'contentWindow', 'get').mockReturnValue(window)
  const database = openDatabase(FILE, SCHEMA)
  const failure = expect(database.keep(add(`late, ${fault} 1`))).rejects.toBeDefined()
  await passTime(2 * time)
  await failure
  vi.unstubAllGlobals()
  frames.mockRestore()
  await database.keep(add(`late, ${fault} 2`))
  expect(await find(`late, ${fault}%`, database)).toEqual([`late, ${fault} 1`, `late, ${fault} 2`])
})

test('a worker that the browser refuses is started again in its place, and does the work in its order', async () => {
  let refusals = 3
  class Refused extends Worker {
    constructor(script: URL, options: WorkerOptions) {
      super(refusals-- > 0 ? '/no/such/script.js' : script, options)
    }
  }
  vi.stubGlobal('Worker', Refused)
  const frames = vi.spyOn(document, 'createElement')
  const database = openDatabase(FILE, SCHEMA)
  await Promise.all([database.keep(add('refused 1')), database.run(add('refused 2'))])
  expect(await find('refused %', database)).toEqual(['refused 1', 'refused 2'])
  expect(frames).not.toHaveBeenCalled()
})

test('the statements of one call are all done, or none of them', async () => {
  const database = openDatabase(FILE, SCHEMA)
  await expect(database.run(add('half'), ['INSERT INTO nowhere VALUES (1)'])).rejects.toThrow('nowhere')
  expect(await find('half', database)).toEqual([])
})

test('the file is used every few minutes, because a private window deletes an unused one', async () => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
  const asked = vi.spyOn(Worker.prototype, 'postMessage')
  await openDatabase(FILE, SCHEMA).run(places('none'))
  asked.mockClear()
  await vi.advanceTimersByTimeAsync(9 * 60_000)
  expect(asked).toHaveBeenCalledWith(expect.objectContaining({ file: FILE }))
})

test('a file that the browser deleted while the phone slept is made again', async () => {
  const database = openDatabase(FILE, SCHEMA)
  await database.run(add('lost'))
  const files = await navigator.storage.getDirectory()
  // The browser lets go of a file a moment after the worker has closed it.
  const remove = () => files.removeEntry('.databases', { recursive: true }).then(() => 'removed', String)
  await expect.poll(remove).toBe('removed')
  await database.keep(add('next'))
  expect(await find('%', database)).toEqual(['next'])
})

test('a worker that the phone has ended in a sleep is replaced when the driver comes back', async () => {
  const database = openDatabase(FILE, SCHEMA)
  await database.run(places('none'))
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
  const asked = vi.spyOn(Worker.prototype, 'postMessage').mockReturnValue()
  document.dispatchEvent(new Event('visibilitychange'))
  await expect.poll(() => asked.mock.calls.length).toBeGreaterThan(0)
  await vi.advanceTimersByTimeAsync(5000)
  // The next statement waits for no dead worker.
  expect(await find('none', database)).toEqual([])
})
