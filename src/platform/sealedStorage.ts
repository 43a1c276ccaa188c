import { applyChanges, changesBetween } from './changes'
import {
  hasRoomForCopy,
  keepLeavingCopy,
  prepareLeavingCopy,
  readLeavingCopy,
  removeLeavingCopy,
} from './leavingCopy'
import { isSidelined, isSuperseded } from './pageLock'
import { vault } from './vault'

type Dated = { revision: number; value: unknown }
type Sealed = { revision: number; iv: Uint8Array<ArrayBuffer>; sealed: ArrayBuffer }

/** Browsers can encrypt only on pages from https or from localhost. On other pages nothing is stored. */
const canSeal = 'subtle' in crypto
if (!canSeal) console.warn('This address is not secure (https): nothing is kept for the next start')

/** A record that this page has written, as it is now stored. */
type Held = {
  value: unknown
  key: CryptoKey
  /**
   * Bytes of the record when it was last measured (`size`), and of the changes appended before that (`earlier`) and
   * since (`later`).
   */
  size: number
  earlier: number
  later: number
}

/**
 * A record is written whole again when its changes take this many times its own size. With each position, a recorded
 * path grows by a quarter of the bytes of that change. So its changes take only four times its size, and it is not
 * written whole during a drive.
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

async function unseal(name: string, key: CryptoKey, entry: unknown) {
  const { revision, iv, sealed } = entry as Sealed
  const bytes = await crypto.subtle.decrypt(cipher(name, iv), key, sealed)
  return { revision, value: JSON.parse(new TextDecoder().decode(bytes)) }
}

async function open(
  name: string,
  key: CryptoKey,
  [entry, appendix]: [unknown, unknown[]],
): Promise<Dated | undefined> {
  if (!entry) return undefined
  const record: Dated = await unseal(name, key, entry)
  for (const step of await Promise.allSettled(appendix.map(piece => unseal(name, key, piece)))) {
    // A change only fits onto the one before it. So if one cannot be read, all later ones are useless.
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

/**
 * Whether another change may be appended. To measure a record is slow, so it is done less often the larger the record is.
 */
function hasRoom(record: Held): boolean {
  if (record.later > record.size) {
    record.earlier += record.later
    record.later = 0
    record.size = toBytes(record.value).length
  }
  return record.earlier <= MOST_CHANGES * record.size
}

const writeEntry = (
  name: string,
  { revision, value }: Dated,
  { asChange, isLarge }: WriteOptions,
): Promise<void> =>
  vault.use(async ({ key, append, put }) => {
    const before = held.get(name)
    // The key is another one if the database was opened anew. If the driver has cleared the site's data, nothing is stored
    // then to which a change could be appended.
    const base = asChange && before?.key === key && hasRoom(before) ? before : undefined
    const changes = base && changesBetween(base.value, value)
    if (changes?.length === 0) return
    const bytes = toBytes(changes ?? value)
    const iv = crypto.getRandomValues(new Uint8Array(12))
    const entry: Sealed = { revision, iv, sealed: await crypto.subtle.encrypt(cipher(name, iv), key, bytes) }
    // The page may have been frozen in the middle of this write, and another page may have taken over since.
    if (isSuperseded()) return
    // If this write fails, the next one must write the whole record.
    held.delete(name)
    await (base ? append(name, revision, entry) : put(name, entry))
    const now = base
      ? { ...base, value, later: base.later + bytes.length }
      : { value, key, size: bytes.length, earlier: 0, later: 0 }
    held.set(name, now)
    if (!isLeaving) removeLeavingCopy(name)
    if (!isLarge) await prepareLeavingCopy(name, now.size + now.later)
  })

const keepCopy = (name: string, { revision, value }: Dated) =>
  keepLeavingCopy(name, revision, JSON.stringify(value))

/**
 * Reads a stored record. `undefined` means that there is surely none, or none that anybody could decrypt. Rejects if the
 * phone does not tell.
 */
export async function readSealed(name: string): Promise<unknown> {
  if (!canSeal) return undefined
  await lastWrite
  const [key, stored] = await vault.use(async ({ key, read }) => [key, await read(name)] as const)
  const [entry, copy] = await Promise.all(
    [open(name, key, stored), readCopy(name)].map(record => record.catch(() => undefined)),
  )
  const newest = copy && copy.revision > (entry?.revision ?? 0) ? copy : entry
  lastRevision = Math.max(lastRevision, newest?.revision ?? 0)
  return newest?.value
}

type WriteOptions = {
  /**
   * Stores only the differences to the record written before. Use it only for records that are never changed in place.
   * Their earlier contents stay stored, encrypted, until the record is written whole again.
   */
  asChange?: boolean
  /**
   * Saves memory for a large record: it is not saved if it is still being written when the page ends. For other records
   * six times their size is held ready for that.
   */
  isLarge?: boolean
}

/**
 * Encrypts a record of plain data, with a key that the browser never reveals, and stores it. Writes run one after the
 * other, so the last one counts. A write is not lost if the page ends before it is done, or if it begins only while the
 * page ends.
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
  try {
    await write
  } catch (error) {
    // Only the copy may be left of this record, and it has grown since the last one was stored.
    if (!options.isLarge) await prepareLeavingCopy(name, toBytes(value).length).catch(() => {})
    throw error
  }
  if (unsaved.get(name) === record) unsaved.delete(name)
}

/** Whether a record is not stored yet, and could not be saved either if the page ended now. */
export const wouldLoseRecord = (): boolean =>
  [...unsaved].some(([name, { value }]) => value !== null && !hasRoomForCopy(name, toBytes(value).length))

window.addEventListener('pagehide', () => {
  isLeaving = true
  if (isSidelined()) return
  for (const [name, record] of unsaved) keepCopy(name, record)
})
window.addEventListener('pageshow', () => {
  isLeaving = false
})
