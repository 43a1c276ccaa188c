// Saves a record, encrypted, in the moment in which the page ends. The browser encrypts only asynchronously, and an
// ending page cannot wait for that. So the bytes that will hide the record are made ahead, by encrypting zeros. At the
// end the record is combined with them and written to `localStorage`, both without waiting.
import { dropNote, keepNote, readNote } from './siteNotes'
import { openKey } from './vault'

/** The bytes made ahead to hide a record's copies, and how many of them are used. */
type Cover = { iv: Uint8Array<ArrayBuffer>; bytes: Uint8Array; used: number }
type Copy = { revision: number; iv: string; start: number; hidden: string }

const covers = new Map<string, Cover>()

const place = (name: string) => `leaving-${name}`

function toText(bytes: Uint8Array): string {
  let text = ''
  for (const byte of bytes) text += String.fromCharCode(byte)
  return btoa(text)
}

const toBytes = (text: string) => Uint8Array.from(atob(text), character => character.charCodeAt(0))

async function makeCover(iv: Uint8Array<ArrayBuffer>, length: number): Promise<Uint8Array> {
  const encrypted = await crypto.subtle.encrypt(
    { name: 'AES-GCM', iv },
    await openKey(),
    new Uint8Array(length),
  )
  // What follows is the cipher's check value. It depends on the length, so no later page could make it again.
  return new Uint8Array(encrypted, 0, length)
}

const applyCover = (cover: Uint8Array, bytes: Uint8Array) => bytes.map((byte, at) => byte ^ (cover[at] ?? 0))

/** Makes enough of these bytes for a few records of about this length. */
export async function prepareLeavingCopy(name: string, length: number): Promise<void> {
  const ready = covers.get(name)
  if (ready && ready.bytes.length - ready.used > 3 * length) return
  const iv = crypto.getRandomValues(new Uint8Array(12))
  covers.set(name, { iv, bytes: await makeCover(iv, 6 * length), used: 0 })
}

/** Whether a copy of this length could be kept. */
export function hasRoomForCopy(name: string, length: number): boolean {
  const cover = covers.get(name)
  return !!cover && cover.used + length <= cover.bytes.length
}

export function keepLeavingCopy(name: string, revision: number, text: string): void {
  const bytes = new TextEncoder().encode(text)
  const cover = covers.get(name)
  if (!cover || !hasRoomForCopy(name, bytes.length)) return
  const start = cover.used
  const end = start + bytes.length
  // Never use the same bytes twice: somebody who finds two records hidden by them can work out both.
  cover.used = end
  const hidden = applyCover(cover.bytes.subarray(start, end), bytes)
  const copy: Copy = { revision, iv: toText(cover.iv), start, hidden: toText(hidden) }
  keepNote(place(name), JSON.stringify(copy))
}

export async function readLeavingCopy(name: string): Promise<{ revision: number; text: string } | undefined> {
  const item = readNote(place(name))
  if (item === null) return undefined
  const { revision, iv, start, hidden }: Copy = JSON.parse(item)
  const bytes = toBytes(hidden)
  const cover = await makeCover(toBytes(iv), start + bytes.length)
  return { revision, text: new TextDecoder().decode(applyCover(cover.subarray(start), bytes)) }
}

export function removeLeavingCopy(name: string): void {
  dropNote(place(name))
}
