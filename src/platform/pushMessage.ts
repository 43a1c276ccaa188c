import { cutText } from '#/base/cutText'

// Push messages. The page and the service worker share this code.

export type PushMessage = {
  id?: string
  data?: Record<string, string>
  title?: string
  body?: string
  /**
   * Set if the service worker has already shown the message, because it came while the application was closed or hidden.
   */
  wasShown?: boolean
}

/** The fields that the application reads of a message's data. Only these are checked. */
const DATA_FIELDS = ['type', 'data', 'title', 'message', 'text', 'send_time', 'tripId']

/** Seconds after which a message is too old to be shown. */
const FRESH = 180

/** The browser cache in which messages wait until the application handles them. */
const INBOX = 'push-inbox'

const isPlain = (field: unknown) => field == null || typeof field !== 'object'

const hasPlainFields = (record: unknown, names: string[]): record is Record<string, unknown> =>
  !isPlain(record) && names.every(name => isPlain(Object(record)[name]))

/**
 * Checks a value from outside, and logs one that does not fit. Done by hand and not with the validation package, to keep
 * the first screen's script small.
 */
export function isMessage(value: unknown): value is PushMessage {
  if (value == null) return false
  const fits = hasPlainFields(value, ['id', 'title', 'body']) && hasPlainFields(value.data ?? {}, DATA_FIELDS)
  if (!fits) console.warn('A push message that does not fit was dropped')
  return fits
}

/** Whether a message is new enough to be shown. Pass the server's time as `now` if it is known. */
export const isFresh = ({ send_time }: Record<string, string>, now = Date.now()): boolean =>
  !send_time || Math.round(now / 1000) - Number(send_time) < FRESH

/** The title and text to show for a message. */
export const wordsOf = ({ title, message, text }: Record<string, string>, applicationName: string) => ({
  title: title || applicationName,
  message: cutText(message || text || ''),
})

export async function putInInbox(message: PushMessage): Promise<void> {
  const inbox = await caches.open(INBOX)
  // The address contains the message's id. So a message that comes again while it still waits is kept only once.
  await inbox.put(`/${INBOX}?${new URLSearchParams({ id: message.id ?? '' })}`, Response.json(message))
}

/** The browser cache in which a tapped notification waits until the application handles the tap. */
const TAPPED = 'push-tapped'

/**
 * Milliseconds after which a kept tap is ignored. A page of an earlier build handles a tap without removing it, and the
 * next start must not handle it again.
 */
const LONGEST_WAY = 60_000

/** Never rejects: if the phone has no storage left, the application still opens, just not at what was tapped. */
export async function putTapped(message: PushMessage): Promise<void> {
  try {
    const note = { ...message, tappedAt: Date.now() }
    await (await caches.open(TAPPED)).put(`/${TAPPED}`, Response.json(note))
  } catch (error) {
    console.warn('The tapped notification was not kept', error)
  }
}

/** Takes a message out of the cache. If two ask at once, only one of them gets it. */
async function takeFrom(cache: Cache, key: RequestInfo): Promise<unknown> {
  const kept = await cache.match(key)
  // Return here without deleting: a message may be put there just after this check, and must wait for the next one.
  if (!kept) return undefined
  const message = await kept.json()
  return (await cache.delete(key)) ? message : undefined
}

export async function takeTapped(): Promise<unknown> {
  const note = await takeFrom(await caches.open(TAPPED), `/${TAPPED}`)
  const { tappedAt = Date.now(), ...message } = Object(note)
  return note && Date.now() - tappedAt < LONGEST_WAY ? message : undefined
}

/** Hands over all waiting messages, the oldest first. */
export async function takeInbox(take: (message: unknown) => void): Promise<void> {
  const inbox = await caches.open(INBOX)
  for (const key of await inbox.keys()) take(await takeFrom(inbox, key))
}
