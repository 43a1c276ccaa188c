import { applyChanges, changesBetween } from './changes'
import { keepLeavingCopy, prepareLeavingCopy, readLeavingCopy, removeLeavingCopy } from './leavingCopy'
import { isSidelined, isSuperseded } from './pageLock'
import { appendToEntry, getAppendix, getEntry, openVault, putEntry } from './vault'

type Dated = { revision: number; value: unknown }
type Sealed = { revision: number; iv: Uint8Array<ArrayBuffer>; sealed: ArrayBuffer }

/** Browsers have ciphers only on pages from https and from this very machine. Elsewhere nothing is kept. */
const canSeal = 'subtle' in crypto
if (!canSeal) console.warn('This address is not secure (https): nothing is kept for the next start')

/** What the vault holds of a record that this page has written. */
type Held = {
  value: unknown
  key: CryptoKey
  /** Bytes of the record when it was last measured, and of the changes appended before and since. */
  size: number
  earlier: number
  later: number
}

/**
 * How many times its own size a record's changes may have before it is written whole again. A path grows by a quarter
 * of what its positions append, so a drive never pays for that.
 */
const MOST_CHANGES = 8

const held = new Map<string, Held>()
const unsaved = new Map<string, Dated>()
let lastWrite: Promise<unknown> = Promise.resolve()
let lastRevision = 0
let isLeaving = false

const cipher = (name: string, iv: Uint8Array<ArrayBuffer>) => ({
  name: 'AES-GCM',
  iv,
  additionalData: new TextEncoder().encode(name),
})

async function unseal(name: string, entry: unknown) {
  const { revision, iv, sealed } = entry as Sealed
  const { key } = await openVault()
  const bytes = await crypto.subtle.decrypt(cipher(name, iv), key, sealed)
  return { revision, value: JSON.parse(new TextDecoder().decode(bytes)) }
}

async function readEntry(name: string): Promise<Dated | undefined> {
  const [entry, appendix] = await Promise.all([getEntry(name), getAppendix(name)])
  if (!entry) return undefined
  const record: Dated = await unseal(name, entry)
  for (const step of await Promise.allSettled(appendix.map(piece => unseal(name, piece)))) {
    // Each change builds on the one before it.
    if (step.status === 'rejected' || step.value.revision <= record.revision) break
    record.value = applyChanges(record.value, step.value.value)
    record.revision = step.value.revision
  }
  return record
}

async function readCopy(name: string): Promise<Dated | undefined> {
  const copy = await readLeavingCopy(name)
  return copy && { revision: copy.revision, value: JSON.parse(copy.text) }
}

const toBytes = (value: unknown) => new TextEncoder().encode(JSON.stringify(value))

/** Whether changes may still be appended. The record is measured ever more rarely as it grows. */
function hasRoom(record: Held): boolean {
  if (record.later > record.size) {
    record.earlier += record.later
    record.later = 0
    record.size = toBytes(record.value).length
  }
  return record.earlier <= MOST_CHANGES * record.size
}

async function writeEntry(
  name: string,
  { revision, value }: Dated,
  { asChange, isLarge }: WriteOptions,
): Promise<void> {
  const { key } = await openVault()
  const before = held.get(name)
  // With a new key the vault has begun anew, and holds nothing to build on.
  const base = asChange && before?.key === key && hasRoom(before) ? before : undefined
  const changes = base && changesBetween(base.value, value)
  if (changes?.length === 0) return
  const bytes = toBytes(changes ?? value)
  const iv = crypto.getRandomValues(new Uint8Array(12))
  const entry: Sealed = { revision, iv, sealed: await crypto.subtle.encrypt(cipher(name, iv), key, bytes) }
  // The page may have been frozen in the middle of this write, while another one went on.
  if (isSuperseded()) return
  // After a write that fails, the next one is whole.
  held.delete(name)
  await (base ? appendToEntry(name, revision, entry) : putEntry(name, entry))
  const now = base
    ? { ...base, value, later: base.later + bytes.length }
    : { value, key, size: bytes.length, earlier: 0, later: 0 }
  held.set(name, now)
  if (!isLeaving) removeLeavingCopy(name)
  if (!isLarge) await prepareLeavingCopy(name, now.size + now.later)
}

const keepCopy = (name: string, { revision, value }: Dated) =>
  keepLeavingCopy(name, revision, JSON.stringify(value))

/** Reads a stored record; nothing when there is none or it cannot be read. */
export async function readSealed(name: string): Promise<unknown> {
  if (!canSeal) return undefined
  await lastWrite
  const [entry, copy] = await Promise.all(
    [readEntry, readCopy].map(read => read(name).catch(() => undefined)),
  )
  const newest = copy && copy.revision > (entry?.revision ?? 0) ? copy : entry
  lastRevision = Math.max(lastRevision, newest?.revision ?? 0)
  return newest?.value
}

type WriteOptions = {
  /**
   * Stores only how the record differs from the one written before. It is for records that are never changed in place,
   * and leaves what they held before in the vault until they are written whole.
   */
  asChange?: boolean
  /** To keep a record as the page ends takes six times its room in memory. A large one must be written before. */
  isLarge?: boolean
}

/**
 * Stores a record as plain data, encrypted with a key that the browser does not hand out. Writes follow one another,
 * so the last one stays. One that the end of the page overtakes, or that begins only then, is kept all the same.
 */
export async function writeSealed(name: string, value: unknown, options: WriteOptions = {}): Promise<void> {
  if (!canSeal || isSidelined()) return
  // The clock can be set back; the number of a later write must still be the higher one.
  lastRevision = Math.max(lastRevision + 1, Date.now())
  const record = { revision: lastRevision, value }
  if (isLeaving) return keepCopy(name, record)
  unsaved.set(name, record)
  const write = lastWrite.then(() => writeEntry(name, record, options))
  lastWrite = write.catch(() => {})
  await write
  if (unsaved.get(name) === record) unsaved.delete(name)
}

window.addEventListener('pagehide', () => {
  isLeaving = true
  if (isSidelined()) return
  for (const [name, record] of unsaved) keepCopy(name, record)
})
window.addEventListener('pageshow', () => {
  isLeaving = false
})
