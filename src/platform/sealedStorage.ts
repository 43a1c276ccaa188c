import { keepLeavingCopy, prepareLeavingCopy, readLeavingCopy, removeLeavingCopy } from './leavingCopy'
import { isSidelined, isSuperseded } from './pageLock'
import { getEntry, openVault, putEntry } from './vault'

type Dated = { revision: number; text: string }
type Sealed = { revision: number; iv: Uint8Array<ArrayBuffer>; sealed: ArrayBuffer }

/** Browsers have ciphers only on pages from https and from this very machine. Elsewhere nothing is kept. */
const canSeal = 'subtle' in crypto
if (!canSeal) console.warn('This address is not secure (https): nothing is kept for the next start')

const unsaved = new Map<string, Dated>()
let lastWrite: Promise<unknown> = Promise.resolve()
let lastRevision = 0
let isLeaving = false

const cipher = (name: string, iv: Uint8Array<ArrayBuffer>) => ({
  name: 'AES-GCM',
  iv,
  additionalData: new TextEncoder().encode(name),
})

async function readEntry(name: string): Promise<Dated | undefined> {
  const entry = (await getEntry(name)) as Sealed | undefined
  if (!entry) return undefined
  const { key } = await openVault()
  const bytes = await crypto.subtle.decrypt(cipher(name, entry.iv), key, entry.sealed)
  return { revision: entry.revision, text: new TextDecoder().decode(bytes) }
}

async function writeEntry(name: string, { revision, text }: Dated): Promise<void> {
  const { key } = await openVault()
  const iv = crypto.getRandomValues(new Uint8Array(12))
  const sealed = await crypto.subtle.encrypt(cipher(name, iv), key, new TextEncoder().encode(text))
  // The page may have been frozen in the middle of this write, while another one went on.
  if (isSuperseded()) return
  await putEntry(name, { revision, iv, sealed } satisfies Sealed)
  removeLeavingCopy(name)
  await prepareLeavingCopy(name, sealed.byteLength)
}

/** What one of the two places holds; nothing when that cannot be read. */
async function readFrom(read: (name: string) => Promise<Dated | undefined>, name: string) {
  try {
    const found = await read(name)
    return found && { revision: found.revision, value: JSON.parse(found.text) as unknown }
  } catch {
    return undefined
  }
}

/** Reads a stored record; nothing when there is none or it cannot be read. */
export async function readSealed(name: string): Promise<unknown> {
  if (!canSeal) return undefined
  await lastWrite
  const [entry, copy] = [await readFrom(readEntry, name), await readFrom(readLeavingCopy, name)]
  const newest = copy && copy.revision > (entry?.revision ?? 0) ? copy : entry
  lastRevision = Math.max(lastRevision, newest?.revision ?? 0)
  return newest?.value
}

/**
 * Stores a record as plain data, encrypted with a key that the browser does not hand out. Writes follow one another,
 * so the last one stays. One that the end of the page overtakes, or that begins only then, is kept all the same.
 */
export async function writeSealed(name: string, value: unknown): Promise<void> {
  if (!canSeal || isSidelined()) return
  // The clock can be set back; the number of a later write must still be the higher one.
  lastRevision = Math.max(lastRevision + 1, Date.now())
  const record = { revision: lastRevision, text: JSON.stringify(value) }
  if (isLeaving) return keepLeavingCopy(name, record.revision, record.text)
  unsaved.set(name, record)
  const write = lastWrite.then(() => writeEntry(name, record))
  lastWrite = write.catch(() => {})
  await write
  if (unsaved.get(name) === record) unsaved.delete(name)
}

window.addEventListener('pagehide', () => {
  isLeaving = true
  if (isSidelined()) return
  for (const [name, { revision, text }] of unsaved) keepLeavingCopy(name, revision, text)
})
window.addEventListener('pageshow', () => {
  isLeaving = false
})
