import { expect, test, vi } from 'vitest'
import { type Job, openDatabase } from './database'
import { reloadWhenFree } from './reload'
import { readSealed, writeSealed } from './sealedStorage'
import { onReturn } from './sleep'
import { openVault } from './vault'

vi.mock('./reload', () => ({ reloadWhenFree: vi.fn(async () => {}) }))

const takeFiles =
  'navigator.storage.getDirectory = async () => { throw new DOMException("", "InvalidStateError") }'

test('a database that hangs is opened anew, also while a write waits for it', async () => {
  await writeSealed('road', 1)
  const { database } = await openVault()
  const hung = { get: () => ({}), put: () => ({}), delete: () => ({}) }
  database.transaction = () => ({ objectStore: () => hung, commit() {} }) as never
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] })
  const written = writeSealed('road', 2)
  document.dispatchEvent(new Event('visibilitychange'))
  await vi.advanceTimersByTimeAsync(6000)
  vi.useRealTimers()
  await written
  expect(await readSealed('road')).toBe(2)
  expect(reloadWhenFree).not.toHaveBeenCalled()
})

test('if no new worker gets at the file either, the page reloads, and what was kept is in the file then', async () => {
  let isLost = false
  vi.stubGlobal(
    'Worker',
    class extends Worker {
      private readonly isLateComer = isLost
      constructor(script: URL, options: WorkerOptions) {
        const imports = [`data:text/javascript,${encodeURIComponent(isLost ? takeFiles : '')}`, script]
        const text = imports.map(one => `import ${JSON.stringify(one)}\n`)
        super(URL.createObjectURL(new Blob(text, { type: 'text/javascript' })), options)
      }
      override postMessage(job: Job): void {
        const answer = { data: { number: job.number, error: 'lost' } }
        if (!isLost || this.isLateComer) super.postMessage(job)
        else setTimeout(() => this.onmessage?.(new MessageEvent('message', answer)))
      }
    },
  )
  const open = () => openDatabase('lost.sqlite', 'CREATE TABLE IF NOT EXISTS stops (place TEXT)')
  const all = ['SELECT place FROM stops'] as const
  const database = open()
  await database.run(all)
  isLost = true
  document.dispatchEvent(new Event('visibilitychange'))
  await expect.poll(() => vi.mocked(reloadWhenFree).mock.calls.length).toBe(1)
  await expect(database.keep(['INSERT INTO stops VALUES (?1)', 'late'])).rejects.toBeDefined()
  vi.unstubAllGlobals()
  expect(await open().run(all)).toEqual([{ place: 'late' }])
})

test('a database that has never worked is left alone, or the page would reload at each return', async () => {
  const asked = vi.fn()
  vi.stubGlobal(
    'Worker',
    class extends EventTarget {
      onmessage = (_: MessageEvent) => {}
      postMessage({ number, file }: Job): void {
        asked(file)
        setTimeout(() =>
          this.onmessage(new MessageEvent('message', { data: { number, error: 'malformed' } })),
        )
      }
      terminate() {}
    },
  )
  await expect(openDatabase('broken.sqlite', '').run(['SELECT 1'])).rejects.toBe('malformed')
  asked.mockClear()
  document.dispatchEvent(new Event('visibilitychange'))
  await new Promise<void>(onReturn)
  expect(asked).not.toHaveBeenCalledWith('broken.sqlite')
  vi.unstubAllGlobals()
})
