import { createConnection, inTime, type Scope } from './connection'

const NAME = 'sealed-storage'
const KEYS = 'keys'
const ENTRIES = 'entries'

/** The key of the database that was last open. It still encrypts if the database has failed. */
let lastKey: CryptoKey | undefined

const answer = <T>(request: IDBRequest<T>) =>
  inTime(
    new Promise<T>((resolve, reject) => {
      request.onsuccess = () => resolve(request.result)
      request.onerror = () => reject(request.error)
    }),
  )

const completion = (transaction: IDBTransaction) =>
  inTime(
    new Promise<void>((resolve, reject) => {
      transaction.oncomplete = () => resolve()
      transaction.onabort = () => reject(transaction.error)
    }),
  )

/** The range of database keys under which the pieces appended to an entry are stored. */
const appendixOf = (name: string) => IDBKeyRange.bound([name, 0], [name, Number.POSITIVE_INFINITY])

async function open({ indexedDB }: Scope) {
  if (!indexedDB) throw new DOMException('The browser has no databases', 'SecurityError')
  const request = indexedDB.open(NAME, 1)
  request.onupgradeneeded = () => {
    request.result.createObjectStore(KEYS)
    request.result.createObjectStore(ENTRIES)
  }
  const database = await answer(request)
  // The driver has cleared the site's data, and the key with it. The next read or write makes a new one.
  database.onclose = vault.close
  const fresh = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, [
    'encrypt',
    'decrypt',
  ])
  // Reads and writes the key in one transaction. So if two pages start at the same time, both use the same key.
  const keys = database.transaction(KEYS, 'readwrite').objectStore(KEYS)
  const kept: CryptoKey | undefined = await answer(keys.get(NAME))
  if (!kept) await answer(keys.put(fresh, NAME))
  const key = kept ?? fresh
  lastKey = key

  async function change(act: (entries: IDBObjectStore) => void): Promise<void> {
    const transaction = database.transaction(ENTRIES, 'readwrite')
    act(transaction.objectStore(ENTRIES))
    transaction.commit()
    await completion(transaction)
  }

  return {
    key,

    /** An entry, `undefined` if there is none, and the pieces appended to it, in the order of their numbers. */
    async read(name: string): Promise<[entry: unknown, appendix: unknown[]]> {
      const entries = database.transaction(ENTRIES).objectStore(ENTRIES)
      return Promise.all([answer(entries.get(name)), answer(entries.getAll(appendixOf(name)))])
    },

    /** Replaces an entry and removes all pieces appended to it. */
    put: (name: string, entry: unknown): Promise<void> =>
      change(entries => {
        entries.put(entry, name)
        entries.delete(appendixOf(name))
      }),

    append: (name: string, number: number, piece: unknown): Promise<void> =>
      change(entries => entries.put(piece, [name, number])),

    close: () => database.close(),
  }
}

/**
 * The database in the browser, and the key that encrypts its entries. The browser uses the key for the page but never
 * reveals it.
 */
export const vault = createConnection(open)

export const openKey = async (): Promise<CryptoKey> => lastKey ?? vault.use(async ({ key }) => key)
