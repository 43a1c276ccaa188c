const NAME = 'sealed-storage'
const KEYS = 'keys'
const ENTRIES = 'entries'

type Vault = { database: IDBDatabase; key: CryptoKey }

let vault: Promise<Vault> | undefined

const answer = <T>(request: IDBRequest<T>) =>
  new Promise<T>((resolve, reject) => {
    request.onsuccess = () => resolve(request.result)
    request.onerror = () => reject(request.error)
  })

const completion = (transaction: IDBTransaction) =>
  new Promise<void>((resolve, reject) => {
    transaction.oncomplete = () => resolve()
    transaction.onabort = () => reject(transaction.error)
  })

async function open(): Promise<Vault> {
  const request = indexedDB.open(NAME, 1)
  request.onupgradeneeded = () => {
    request.result.createObjectStore(KEYS)
    request.result.createObjectStore(ENTRIES)
  }
  const database = await answer(request)
  // The driver cleared the site's data: the key went with it, and the next write needs a new one.
  database.onclose = () => {
    vault = undefined
  }
  const fresh = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, [
    'encrypt',
    'decrypt',
  ])
  // One transaction, so that of two pages that start at once both use the key of the first.
  const keys = database.transaction(KEYS, 'readwrite').objectStore(KEYS)
  const kept: CryptoKey | undefined = await answer(keys.get(NAME))
  if (!kept) await answer(keys.put(fresh, NAME))
  return { database, key: kept ?? fresh }
}

/** The browser's database with the key that the browser uses for the page but never hands out. */
export function openVault(): Promise<Vault> {
  vault ??= open().catch(error => {
    vault = undefined
    throw error
  })
  return vault
}

export async function getEntry(name: string): Promise<unknown> {
  const { database } = await openVault()
  return answer(database.transaction(ENTRIES).objectStore(ENTRIES).get(name))
}

/** The keys of what was appended to an entry. */
const appendixOf = (name: string) => IDBKeyRange.bound([name, 0], [name, Number.POSITIVE_INFINITY])

/** What was appended to an entry, in the order of its numbers. */
export async function getAppendix(name: string): Promise<unknown[]> {
  const { database } = await openVault()
  return answer(database.transaction(ENTRIES).objectStore(ENTRIES).getAll(appendixOf(name)))
}

async function change(act: (entries: IDBObjectStore) => void): Promise<void> {
  const { database } = await openVault()
  const transaction = database.transaction(ENTRIES, 'readwrite')
  act(transaction.objectStore(ENTRIES))
  transaction.commit()
  await completion(transaction)
}

/** Replaces an entry, and with it all that was appended. */
export const putEntry = (name: string, entry: unknown): Promise<void> =>
  change(entries => {
    entries.put(entry, name)
    entries.delete(appendixOf(name))
  })

export const appendToEntry = (name: string, number: number, piece: unknown): Promise<void> =>
  change(entries => entries.put(piece, [name, number]))
