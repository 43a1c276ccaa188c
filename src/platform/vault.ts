import { lookAfterDatabase } from './databaseCare'

const NAME = 'sealed-storage'
const KEYS = 'keys'
const ENTRIES = 'entries'

type Vault = { database: IDBDatabase; key: CryptoKey }

let vault: Promise<Vault> | undefined
/** The key of the database that was last open. It still encrypts if the database has failed. */
let lastKey: CryptoKey | undefined
const OPENED_ANEW = new Error('The database is opened anew')
/** Break off what waits for the database. One that has failed may never answer. */
const waiting = new Set<(reason: Error) => void>()

function settled<T>(wait: (resolve: (value: T) => void, reject: (reason: unknown) => void) => void) {
  let breakOff = (_reason: Error) => {}
  return new Promise<T>((resolve, reject) => {
    breakOff = reject
    waiting.add(breakOff)
    wait(resolve, reject)
  }).finally(() => waiting.delete(breakOff))
}

const answer = <T>(request: IDBRequest<T>) =>
  settled<T>((resolve, reject) => {
    request.onsuccess = () => resolve(request.result)
    request.onerror = () => reject(request.error)
  })

const completion = (transaction: IDBTransaction) =>
  settled<void>((resolve, reject) => {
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
  // The driver has cleared the site's data, and the key with it. The next read or write makes a new one.
  database.onclose = () => {
    vault = undefined
  }
  const fresh = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, [
    'encrypt',
    'decrypt',
  ])
  // Reads and writes the key in one transaction. So if two pages start at the same time, both use the same key.
  const keys = database.transaction(KEYS, 'readwrite').objectStore(KEYS)
  const kept: CryptoKey | undefined = await answer(keys.get(NAME))
  if (!kept) await answer(keys.put(fresh, NAME))
  lastKey = kept ?? fresh
  return { database, key: lastKey }
}

/**
 * The database in the browser, and the key that encrypts its entries. The browser uses the key for the page but never
 * reveals it.
 */
export function openVault(): Promise<Vault> {
  if (vault) return vault
  const opening = open().catch(error => {
    if (vault === opening) vault = undefined
    throw error
  })
  vault = opening
  return opening
}

export const openKey = async (): Promise<CryptoKey> => lastKey ?? (await openVault()).key

/** Has the next read or write open the database anew, and breaks off all that waits for it. Reads then begin again. */
export function closeVault(): void {
  vault?.then(
    ({ database }) => database.close(),
    () => {},
  )
  vault = undefined
  for (const breakOff of waiting) breakOff(OPENED_ANEW)
}

/** A read that fails counts as "nothing is stored", and the driver would be signed out. So one that was broken off goes on. */
async function read<T>(ask: (entries: IDBObjectStore) => IDBRequest<T>): Promise<T> {
  try {
    const { database } = await openVault()
    return await answer(ask(database.transaction(ENTRIES).objectStore(ENTRIES)))
  } catch (error) {
    if (error !== OPENED_ANEW) throw error
    return read(ask)
  }
}

export const getEntry = (name: string): Promise<unknown> => read(entries => entries.get(name))

/** The range of database keys under which the pieces appended to an entry are stored. */
const appendixOf = (name: string) => IDBKeyRange.bound([name, 0], [name, Number.POSITIVE_INFINITY])

/** The pieces appended to an entry, in the order of their numbers. */
export const getAppendix = (name: string): Promise<unknown[]> =>
  read(entries => entries.getAll(appendixOf(name)))

async function change(act: (entries: IDBObjectStore) => void): Promise<void> {
  const { database } = await openVault()
  const transaction = database.transaction(ENTRIES, 'readwrite')
  act(transaction.objectStore(ENTRIES))
  transaction.commit()
  await completion(transaction)
}

/** Replaces an entry and removes all pieces appended to it. */
export const putEntry = (name: string, entry: unknown): Promise<void> =>
  change(entries => {
    entries.put(entry, name)
    entries.delete(appendixOf(name))
  })

export const appendToEntry = (name: string, number: number, piece: unknown): Promise<void> =>
  change(entries => entries.put(piece, [name, number]))

lookAfterDatabase({ hasWorked: () => !!lastKey, read: () => getEntry(NAME), openAnew: closeVault })
