import { onExit } from './application'
import { createConnection, inTime, type Scope } from './connection'
import { isSidelined } from './pageLock'
import { dropNote, keepNote } from './siteNotes'
import { onReturn } from './sleep'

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

/** Milliseconds that the first answer may take. Before it the worker loads its program, perhaps over a slow connection. */
const LONGEST_OPENING = 30_000

/**
 * How often a worker is started whose script does not load. Chromium refuses the workers of a new frame until all its
 * processes know of that frame. On a busy phone, that may take a few tries.
 */
const MOST_STARTS = 5

/**
 * The answer for a page that has handed its work to another one. It never settles, so the code after the statement does
 * not run either. Each statement gets its own, because one for all would hold on to whatever waits for it.
 */
const noAnswer = () => new Promise<never>(() => {})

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

type Waiting = {
  job: Job
  resolve(answer: { rows: Row[]; isInFile: boolean }): void
  reject(error: unknown): void
}

/** Starts the worker that uses the file. */
async function startWorker({ Worker }: Scope) {
  const waiting = new Map<number, Waiting>()
  let hasAnswered = false
  let worker = start()

  function start(starts = 1): Worker {
    const started = new Worker(new URL('./databaseWorker.ts', import.meta.url), { type: 'module' })
    started.onmessage = ({ data }: MessageEvent<Answer>) => {
      hasAnswered = true
      const asked = waiting.get(data.number)
      waiting.delete(data.number)
      if ('error' in data) asked?.reject(data.error)
      else asked?.resolve(data)
    }
    started.onerror = event => {
      // An error without a message: the worker's script did not load, so none of the jobs has run.
      if (starts < MOST_STARTS && !('message' in event)) {
        worker = start(starts + 1)
        for (const { job } of waiting.values()) worker.postMessage(job)
      } else for (const { reject } of waiting.values()) reject(event)
    }
    return started
  }

  return {
    run(job: Job) {
      worker.postMessage(job)
      const answer = new Promise<Parameters<Waiting['resolve']>[0]>((resolve, reject) =>
        waiting.set(job.number, { job, resolve, reject }),
      )
      return inTime(answer, hasAnswered ? undefined : LONGEST_OPENING)
    },
    close() {
      worker.onerror = null
      worker.terminate()
    },
  }
}

/**
 * Opens a database file that stays on the phone. The schema creates its tables if they are missing. Nothing is loaded
 * before the first statement.
 */
export function openDatabase(file: string, schema: string): Database {
  let hasUsedFile = false
  let isLookedAfter = false
  let count = 0
  /** The notes of statements that are just being run. */
  const running = new Set<string>()

  type Link = Awaited<ReturnType<typeof startWorker>>

  async function post(link: Link, statements: readonly Statement[], note?: string): Promise<Row[]> {
    const job = { number: ++count, file, schema, statements, note, needsFile: hasUsedFile }
    const { rows, isInFile } = await link.run(job)
    hasUsedFile ||= isInFile
    if (note) dropNote(note)
    return rows
  }

  const connection = createConnection(async scope => {
    const link = await startWorker(scope)
    // First runs the statements that earlier pages could not finish, or this one with an earlier worker.
    for (const note of notesFor(file).filter(name => !running.has(name)))
      post(link, JSON.parse(localStorage.getItem(note) ?? '[]'), note).catch(console.error)
    lookAfter()
    return link
  })

  async function touch(): Promise<void> {
    if (!isSidelined()) await connection.use(link => post(link, [])).catch(console.error)
  }

  /** The phone may end the worker in a sleep. So each return asks for a sign of life, or the driver would wait for it later. */
  function lookAfter(): void {
    if (isLookedAfter) return
    isLookedAfter = true
    onReturn(touch)
    const resting = setInterval(touch, LONGEST_REST)
    onExit(() => clearInterval(resting))
  }

  return {
    run(...statements) {
      return isSidelined() ? noAnswer() : connection.use(link => post(link, statements))
    },
    async keep(...statements) {
      if (isSidelined()) return noAnswer()
      const note = takeNote(file, ++count, statements)
      running.add(note)
      try {
        return await connection.use(link => post(link, statements, note))
      } finally {
        running.delete(note)
      }
    },
  }
}
