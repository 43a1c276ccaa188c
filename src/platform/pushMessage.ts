// Push messages, as both the page and the service worker read them.

export type PushMessage = {
  id?: string
  data?: Record<string, string>
  title?: string
  body?: string
  /** It came while no page showed, and the service worker has told the driver of it. */
  wasShown?: boolean
}

/** The fields of a message's data that the application reads. Others may hold anything. */
const DATA_FIELDS = ['type', 'data', 'title', 'message', 'text', 'send_time', 'tripId']

/** Seconds after which a message is no news any more. */
const FRESH = 180

/** The cache in which messages wait for a page to act on them. */
const INBOX = 'push-inbox'

const isPlain = (field: unknown) => field == null || typeof field !== 'object'

const hasPlainFields = (record: unknown, names: string[]): record is Record<string, unknown> =>
  !isPlain(record) && names.every(name => isPlain(Object(record)[name]))

/** Checked by hand, because this file is part of the first screen's script. What does not fit is logged. */
export function isMessage(value: unknown): value is PushMessage {
  if (value == null) return false
  const fits = hasPlainFields(value, ['id', 'title', 'body']) && hasPlainFields(value.data ?? {}, DATA_FIELDS)
  if (!fits) console.warn('A push message that does not fit was dropped')
  return fits
}

/** What the driver is shown of a message; nothing of a stale one. The time is the server's, where that is known. */
export function noticeOf(
  { send_time, title, message, text }: Record<string, string>,
  applicationName: string,
  now = Date.now(),
) {
  const isFresh = !send_time || Math.round(now / 1000) - Number(send_time) < FRESH
  return isFresh ? { title: title || applicationName, message: message || text || '' } : undefined
}

export async function putInInbox(message: PushMessage): Promise<void> {
  const inbox = await caches.open(INBOX)
  // One that comes twice while it waits acts once.
  await inbox.put(`/${INBOX}?${new URLSearchParams({ id: message.id ?? '' })}`, Response.json(message))
}

/** The cache in which a tapped notification waits for the page that follows it. */
const TAPPED = 'push-tapped'

/** Milliseconds. A page of an earlier build follows a tap and leaves it there, where it must not lead the next start. */
const LONGEST_WAY = 60_000

/** Never rejects: on a phone without room the application comes to the front without it. */
export async function putTapped(message: PushMessage): Promise<void> {
  try {
    const note = { ...message, tappedAt: Date.now() }
    await (await caches.open(TAPPED)).put(`/${TAPPED}`, Response.json(note))
  } catch (error) {
    console.warn('The tapped notification was not kept', error)
  }
}

/** Gives a message to one taker only. */
async function takeFrom(cache: Cache, key: RequestInfo): Promise<unknown> {
  const kept = await cache.match(key)
  // One that is put there from now on is not taken yet.
  if (!kept) return undefined
  const message = await kept.json()
  return (await cache.delete(key)) ? message : undefined
}

export async function takeTapped(): Promise<unknown> {
  const note = await takeFrom(await caches.open(TAPPED), `/${TAPPED}`)
  const { tappedAt = Date.now(), ...message } = Object(note)
  return note && Date.now() - tappedAt < LONGEST_WAY ? message : undefined
}

/** Hands over what waits, the oldest first. */
export async function takeInbox(take: (message: unknown) => void): Promise<void> {
  const inbox = await caches.open(INBOX)
  for (const key of await inbox.keys()) take(await takeFrom(inbox, key))
}
