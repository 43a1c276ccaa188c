import { onExit } from './application'
import { lookAfterDatabase } from './databaseCare'
import { isSidelined } from './pageLock'
import { dropNote, keepNote } from './siteNotes'

export type Value = string | number | null
export type Row = Readonly<Record<string, Value>>

/** A statement, and the values for its placeholders ?1, ?2 … */
export type Statement = readonly [text: string, ...bound: Value[]]

export type Job = {
  number: number
  file: string
  schema: string
  statements: readonly Statement[]
  /** The key in `localStorage` under which the statements are kept until they are in the file. */
  note?: string
  /** The page has used the file before. A database in memory would only hide that the file is lost. */
  needsFile: boolean
}

export type Answer = { number: number } & ({ rows: Row[]; isInFile: boolean } | { error: unknown })

export type Database = {
  /** Runs the statements as one transaction, after all earlier ones. Resolves with the rows of the last statement. */
  run(...statements: Statement[]): Promise<Row[]>
  /** Like `run`, but the statements reach the file even if the page ends at once or the file cannot be opened now. */
  keep(...statements: Statement[]): Promise<Row[]>
}

/**
 * Milliseconds after which the file is used again. In a private window, the browser deletes files unused for ten minutes.
 */
const LONGEST_REST = 240_000

/**
 * Whether the browser has deleted the file, as in a private window while the phone slept. Only a new worker can make
 * another.
 */
const isGone = (error: unknown) => error instanceof DOMException && error.name === 'NotFoundError'

type Waiting = { job: Job; resolve(rows: Row[]): void; reject(error: unknown): void }

/**
 * The answer for a page that has handed its work to another one. It never settles, so the code after the statement does
 * not run either.
 */
const unanswered = new Promise<never>(() => {})

/** The names of the kept statements for a file, in the order in which they have to run. */
const notesFor = (file: string) =>
  Object.keys(localStorage)
    .filter(name => name.startsWith(`${file} `))
    .sort()

/**
 * Keeps statements in `localStorage` until they have run. The next start runs those that are left in the order of their
 * names, which contain the time. The phone's clock may have been set back, so a new name gets a later time than all
 * names that are left.
 */
function takeNote(file: string, number: number, statements: readonly Statement[]): string {
  const latest = Number(notesFor(file).at(-1)?.slice(file.length).split(' ')[1] ?? 0)
  const time = Math.max(Date.now(), latest + 1)
  const name = `${file} ${time} ${String(number).padStart(9, '0')} ${Math.random()}`
  keepNote(name, JSON.stringify(statements))
  return name
}

/**
 * Opens a database file that stays on the phone. The schema creates its tables if they are missing. Nothing is loaded
 * before the first statement.
 */
export function openDatabase(file: string, schema: string): Database {
  let worker: Worker | undefined
  let resting: ReturnType<typeof setInterval> | undefined
  /** The worker has answered before. A new one first loads its program, which may take long. */
  let isProven = false
  /** Any statements have run, be it only in memory. Else the file may be damaged, and no reload would mend it. */
  let hasWorked = false
  let hasUsedFile = false
  let count = 0
  const waiting = new Map<number, Waiting>()

  function hear({ data }: MessageEvent<Answer>): void {
    isProven = true
    const asked = waiting.get(data.number)
    if (!asked) return
    waiting.delete(data.number)
    if ('error' in data) {
      asked.reject(data.error)
      if (isGone(data.error)) giveUp(data.error)
      return
    }
    hasWorked = true
    hasUsedFile ||= data.isInFile
    if (asked.job.note) dropNote(asked.job.note)
    asked.resolve(data.rows)
  }

  /**
   * Ends the worker, because its script did not load, its file is gone or it no longer answers. The next statement starts
   * a new one.
   */
  function giveUp(error: unknown): void {
    clearInterval(resting)
    isProven = false
    worker?.terminate()
    worker = undefined
    for (const { reject } of waiting.values()) reject(error)
    waiting.clear()
  }

  function post(to: Worker, statements: readonly Statement[], note?: string): Promise<Row[]> {
    const job: Job = { number: ++count, file, schema, statements, note, needsFile: hasUsedFile }
    to.postMessage(job)
    return new Promise((resolve, reject) => waiting.set(job.number, { job, resolve, reject }))
  }

  function load(onFailure: (event: Event) => void): Worker {
    const loaded = new Worker(new URL('./databaseWorker.ts', import.meta.url), { type: 'module' })
    loaded.onmessage = hear
    loaded.onerror = onFailure
    return loaded
  }

  /**
   * While the phone changes its network, a script may not load. So it is asked for once more, and then gets the same jobs.
   * An `ErrorEvent` tells of a fault in the script itself.
   */
  function loadAgain(event: Event): void {
    if (isProven || event instanceof ErrorEvent) {
      giveUp(event)
      return
    }
    worker = load(giveUp)
    for (const { job } of waiting.values()) worker.postMessage(job)
  }

  /** Starts the worker, and first has it run the statements that earlier pages could not finish. */
  function start(): Worker {
    const started = load(loadAgain)
    for (const note of notesFor(file)) {
      post(started, JSON.parse(localStorage.getItem(note) ?? '[]'), note).catch(console.error)
    }
    resting = setInterval(() => {
      if (worker && !isSidelined()) post(worker, []).catch(console.error)
    }, LONGEST_REST)
    return started
  }

  async function read(): Promise<void> {
    worker ??= start()
    // An event tells that the script did not load, as without a network. That says nothing of the file.
    await post(worker, []).catch(error => {
      if (!(error instanceof Event)) throw error
    })
  }

  lookAfterDatabase({
    hasWorked: () => hasWorked && !isSidelined(),
    read,
    openAnew: () => giveUp(new Error('The database does not answer')),
  })
  onExit(() => clearInterval(resting))

  return {
    run(...statements) {
      if (isSidelined()) return unanswered
      worker ??= start()
      return post(worker, statements)
    },
    keep(...statements) {
      if (isSidelined()) return unanswered
      // Start the worker before the note is taken. Otherwise `start` would already run these statements, and the job
      // posted here would bring no rows.
      worker ??= start()
      return post(worker, statements, takeNote(file, count, statements))
    },
  }
}
