import { expect, test, vi } from 'vitest'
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

test('if the database does not start, the next statement tries again and first runs what was kept', async () => {
  class Missing extends EventTarget {
    onerror?: (event: Event) => void
    postMessage = () => setTimeout(() => this.onerror?.(new ErrorEvent('error')))
    terminate = () => {}
  }
  const database = openDatabase(FILE, SCHEMA)
  vi.stubGlobal('Worker', Missing)
  await expect(database.keep(add('late'))).rejects.toBeInstanceOf(ErrorEvent)
  vi.unstubAllGlobals()
  expect(await database.run(places('late'))).toEqual([{ place: 'late' }])
})

test("if the worker's script does not load at once, it is asked for again, and nothing is lost", async () => {
  let isFirst = true
  vi.stubGlobal(
    'Worker',
    class extends Worker {
      constructor(script: URL, options: WorkerOptions) {
        super(isFirst ? '/no/such/script.js' : script, options)
        isFirst = false
      }
    },
  )
  const database = openDatabase(FILE, SCHEMA)
  await Promise.all([database.keep(add('patient 1')), database.run(add('patient 2'))])
  expect(isFirst).toBe(false)
  expect(await find('patient %', database)).toEqual(['patient 1', 'patient 2'])
  vi.unstubAllGlobals()
})

test('if SQLite does not load, the next statement tries again and first runs what was kept', async () => {
  const cut = 'self.fetch = XMLHttpRequest.prototype.send = () => { throw new TypeError("No network") }'
  vi.stubGlobal(
    'Worker',
    class extends Worker {
      constructor(script: URL, options: WorkerOptions) {
        const imports = [`data:text/javascript,${encodeURIComponent(cut)}`, script]
        const text = imports.map(one => `import ${JSON.stringify(one)}\n`)
        super(URL.createObjectURL(new Blob(text, { type: 'text/javascript' })), options)
      }
    },
  )
  const database = openDatabase(FILE, SCHEMA)
  await expect(database.keep(add('dry 1'))).rejects.toBeDefined()
  vi.unstubAllGlobals()
  await database.keep(add('dry 2'))
  expect(await find('dry %', database)).toEqual(['dry 1', 'dry 2'])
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
  vi.advanceTimersByTime(9 * 60_000)
  expect(asked).toHaveBeenCalledWith(expect.objectContaining({ file: FILE }))
  vi.useRealTimers()
  vi.restoreAllMocks()
})

test('a file that the browser deleted while the phone slept is made again, with the kept statements', async () => {
  const database = openDatabase(FILE, SCHEMA)
  await database.run(add('lost'))
  const files = await navigator.storage.getDirectory()
  // The browser lets go of a file a moment after the worker has closed it.
  const remove = () => files.removeEntry('.databases', { recursive: true }).then(() => 'removed', String)
  await expect.poll(remove).toBe('removed')
  await expect(database.keep(add('next'))).rejects.toThrow()
  expect(await find('%', database)).toEqual(['next'])
})

test('a worker that the phone has ended in the background is replaced when the driver comes back', async () => {
  const database = openDatabase(FILE, SCHEMA)
  await database.run(places('none'))
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] })
  const { postMessage } = Worker.prototype
  let ended: Worker | undefined
  const posted = vi.spyOn(Worker.prototype, 'postMessage').mockImplementation(function (this: Worker, job) {
    ended ??= this
    if (this !== ended) postMessage.call(this, job)
  })
  const unheard = expect(database.keep(add('unheard'))).rejects.toThrow()
  document.dispatchEvent(new Event('visibilitychange'))
  await vi.advanceTimersByTimeAsync(6000)
  await unheard
  posted.mockRestore()
  vi.useRealTimers()
  expect(await find('unheard', database)).toEqual(['unheard'])
})
