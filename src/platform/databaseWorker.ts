import startSqlite, { type Database, type SAHPoolUtil } from '@sqlite.org/sqlite-wasm'
import type { Answer, Job, Row } from './database'

/** Milliseconds between tries, and how many there are, while another page still lets go of the file. */
const PAUSE = 50
const TRIES = 100

/** A database and its journal take two of them. */
const FILES = 6

/** A page that ended between a write and its answer has the write noted still: it must not run twice. */
const DONE = 'CREATE TABLE IF NOT EXISTS done_notes (note TEXT PRIMARY KEY)'

let files: SAHPoolUtil | undefined

const place = {
  name: 'databases',
  // Without it, a failed start deletes all files.
  preserveOnInitFailure: true,
  forceReinitIfPreviouslyFailed: true,
}

let sqlite: ReturnType<typeof startSqlite> | undefined

function loadSqlite() {
  sqlite ??= startSqlite()
  return sqlite
}

const isTaken = (error: unknown) =>
  error instanceof DOMException && error.name === 'NoModificationAllowedError'

async function takeFiles(tries = TRIES): Promise<SAHPoolUtil> {
  try {
    files = files ? await files.unpauseVfs() : await (await loadSqlite()).installOpfsSAHPoolVfs(place)
    // They are made at the very first start only, and that page may have ended before it had made them all.
    await files.reserveMinimumCapacity(FILES)
    return files
  } catch (error) {
    if (tries === 1 || !isTaken(error)) throw error
    await new Promise(resolve => setTimeout(resolve, PAUSE))
    return takeFiles(tries - 1)
  }
}

function isDone(database: Database, note: string): boolean {
  database.exec({ sql: 'INSERT OR IGNORE INTO done_notes VALUES (?1)', bind: [note] })
  if (database.changes() === 0) return true
  database.exec('DELETE FROM done_notes WHERE rowid < last_insert_rowid() - 1000')
  return false
}

function run(database: Database, { schema, statements, note }: Job): Row[] {
  database.exec([DONE, ';', schema])
  return database.transaction('IMMEDIATE', () => {
    if (note && isDone(database, note)) return []
    return statements.reduce<Row[]>(
      (_, [sql, ...bind]) =>
        database.exec({ sql, bind, rowMode: 'object', returnValue: 'resultRows' }) as Row[],
      [],
    )
  })
}

/** Only one page can hold the file, so each lets go of it after every job. */
const runInFile = (job: Job): Promise<Row[]> =>
  navigator.locks.request(job.file, async () => {
    const { OpfsSAHPoolDb } = await takeFiles()
    const database = new OpfsSAHPoolDb(`/${job.file}`)
    try {
      return run(database, job)
    } finally {
      database.close()
      files?.pauseVfs()
    }
  })

/**
 * Serves for as long as the page lives where the browser keeps no files: for pages from plain http, without room, and
 * where the driver has forbidden it.
 */
let temporary: Database | undefined

async function answer(job: Job): Promise<Row[]> {
  try {
    if (!temporary) return await runInFile(job)
  } catch (error) {
    if (files || isTaken(error)) throw error
    temporary = new (await loadSqlite()).oo1.DB()
  }
  return run(temporary, job)
}

let last = Promise.resolve()

addEventListener('message', ({ data: job }: MessageEvent<Job>) => {
  const reply = (message: Answer) => postMessage(message)
  last = last.then(() =>
    answer(job).then(
      rows => reply({ number: job.number, rows }),
      error => reply({ number: job.number, error }),
    ),
  )
})
