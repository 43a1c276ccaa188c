import { onExit } from './application'
import { isSidelined } from './pageLock'
import { dropNote, keepNote } from './siteNotes'

export type Value = string | number | null
export type Row = Readonly<Record<string, Value>>

/** A statement, and what is bound to its places: ?1, ?2 … */
export type Statement = readonly [text: string, ...bound: Value[]]

export type Job = {
  number: number
  file: string
  schema: string
  statements: readonly Statement[]
  /** The place at which the statements are noted until they are in the file. */
  note?: string
}

export type Answer = { number: number; rows: Row[] } | { number: number; error: unknown }

export type Database = {
  /** Runs statements as one transaction, after all that was issued before. Gives the rows of the last one. */
  run(...statements: Statement[]): Promise<Row[]>
  /** The same for what must reach the file, though the page may end at once or the file not open now. */
  keep(...statements: Statement[]): Promise<Row[]>
}

/** Milliseconds. A browser empties the files of a private window ten minutes after their last use. */
const LONGEST_REST = 240_000

/** While the phone slept, nobody used it. The worker cannot make another. */
const isGone = (error: unknown) => error instanceof DOMException && error.name === 'NotFoundError'

type Waiting = { resolve(rows: Row[]): void; reject(error: unknown): void; note?: string }

/** What a page gets that has handed its work to another one: whatever would follow the statement is left undone too. */
const unanswered = new Promise<never>(() => {})

/** Notes are done in the order of their names. */
function takeNote(file: string, number: number, statements: readonly Statement[]): string {
  const name = `${file} ${Date.now()} ${String(number).padStart(9, '0')} ${Math.random()}`
  keepNote(name, JSON.stringify(statements))
  return name
}

/**
 * Opens a database file that stays on the phone; the schema says how to make its tables where they are missing.
 * Nothing is loaded before the first statement.
 */
export function openDatabase(file: string, schema: string): Database {
  let worker: Worker | undefined
  let resting: ReturnType<typeof setInterval> | undefined
  let count = 0
  const waiting = new Map<number, Waiting>()

  function hear({ data }: MessageEvent<Answer>): void {
    const asked = waiting.get(data.number)
    if (!asked) return
    waiting.delete(data.number)
    if ('error' in data) {
      asked.reject(data.error)
      if (isGone(data.error)) giveUp(data.error)
      return
    }
    if (asked.note) dropNote(asked.note)
    asked.resolve(data.rows)
  }

  /** Its script did not load, or its file is gone. The next statement tries again. */
  function giveUp(error: unknown): void {
    clearInterval(resting)
    worker?.terminate()
    worker = undefined
    for (const { reject } of waiting.values()) reject(error)
    waiting.clear()
  }

  function post(to: Worker, statements: readonly Statement[], note?: string): Promise<Row[]> {
    const number = ++count
    to.postMessage({ number, file, schema, statements, note } satisfies Job)
    return new Promise((resolve, reject) => waiting.set(number, { resolve, reject, note }))
  }

  /** What earlier pages could not finish comes first. */
  function start(): Worker {
    const started = new Worker(new URL('./databaseWorker.ts', import.meta.url), { type: 'module' })
    started.onmessage = hear
    started.onerror = giveUp
    const notes = Object.keys(localStorage).filter(name => name.startsWith(`${file} `))
    for (const note of notes.sort()) {
      post(started, JSON.parse(localStorage.getItem(note) ?? '[]'), note).catch(console.error)
    }
    resting = setInterval(() => !isSidelined() && post(started, []).catch(console.error), LONGEST_REST)
    return started
  }

  onExit(() => clearInterval(resting))

  return {
    run(...statements) {
      if (isSidelined()) return unanswered
      worker ??= start()
      return post(worker, statements)
    },
    keep(...statements) {
      if (isSidelined()) return unanswered
      // The worker comes first: one that starts acts on all notes, and would run these statements twice.
      worker ??= start()
      return post(worker, statements, takeNote(file, count, statements))
    },
  }
}
