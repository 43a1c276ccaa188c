import startSqlite, { type Database, type SAHPoolUtil } from '@sqlite.org/sqlite-wasm'
import type { Answer, Job, Row } from './database'

/** Milliseconds between two tries to open the file, and the number of tries, while another page still holds it. */
const PAUSE = 50
const TRIES = 100

/** How many files to reserve: a database and its journal take two. */
const FILES = 6

/**
 * Lists the kept statements that have run. If a page ended before it heard so, the next page finds them in
 * `localStorage` and sends them again; they must not run twice.
 */
const DONE = 'CREATE TABLE IF NOT EXISTS done_notes (note TEXT PRIMARY KEY)'

let files: SAHPoolUtil | undefined

const place = {
  name: 'databases',
  // Without it, a failed start deletes all files.
  preserveOnInitFailure: true,
  forceReinitIfPreviouslyFailed: true,
}

let sqlite: ReturnType<typeof startSqlite> | undefined

/** If SQLite cannot be loaded, the page is told by an error event. It then ends this worker, and starts another later. */
function loadSqlite() {
  sqlite ??= startSqlite().catch(error => {
    reportError(error)
    throw error
  })
  return sqlite
}

const isTaken = (error: unknown) =>
  error instanceof DOMException && error.name === 'NoModificationAllowedError'

async function takeFiles(tries = TRIES): Promise<SAHPoolUtil> {
  try {
    files = files ? await files.unpauseVfs() : await (await loadSqlite()).installOpfsSAHPoolVfs(place)
    // The files are made at the very first start, and that page may have ended before all of them were there.
    await files.reserveMinimumCapacity(FILES)
    return files
  } catch (error) {
    if (tries === 1 || !isTaken(error)) throw error
    await new Promise(resolve => setTimeout(resolve, PAUSE))
    return takeFiles(tries - 1)
  }
}

/** Marks a note as done, in the same transaction as its statements. Returns whether it was done before. */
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

/** Only one page can have the file open, so it is released after every job. */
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
 * A database in memory, which is lost with the page. It serves where the browser stores no files: on plain http, on a
 * full phone, or if the driver has forbidden it.
 */
let temporary: Database | undefined

async function answer(job: Job): Promise<{ rows: Row[]; isInFile: boolean }> {
  try {
    if (!temporary) return { rows: await runInFile(job), isInFile: true }
  } catch (error) {
    if (files || job.needsFile || isTaken(error)) throw error
    temporary = new (await loadSqlite()).oo1.DB()
  }
  return { rows: run(temporary, job), isInFile: false }
}

let last = Promise.resolve()

addEventListener('message', ({ data: job }: MessageEvent<Job>) => {
  const reply = (message: Answer) => postMessage(message)
  last = last.then(() =>
    answer(job).then(
      done => reply({ number: job.number, ...done }),
      error => reply({ number: job.number, error }),
    ),
  )
})
