// What a notice is about. The page and the service worker name it alike, so that the platform's own notice and the
// application's take each other's place.
import type { Id } from '#/base/ids'
import type { PushMessage } from './pushMessage'

/** A topic, and the job if there is one. Not all news say of which service it is, or which of his jobs they mean. */
export type Matter = { topic: string; type?: Id; id?: Id }

/** Notices with one id replace each other on the phone's screen, and no others. */
export const noticeId = ({ topic, type = '', id = '' }: Matter): string => `${topic}/${type}/${id}`

/** The platform's own messages on jobs, by their type: the topic, and the service where the type says it. */
const PUSHED: { readonly [type: string]: [topic: string, service?: number] | undefined } = {
  chat: ['chat'],
  Sreminder: ['due', 1],
  RSreminder: ['due', 2],
  DLSreminder: ['due', 8],
  CRSreminder: ['due', 9],
  driver_change: ['lost'],
  del_admin_cancelled: ['lost', 7],
  destination_change: ['destination', 1],
  luggage_change: ['luggage', 1],
  vehicletype_change: ['vehicle', 1],
  r_vehicletype_change: ['vehicle', 2],
  broadcast: ['open', 1],
  delivery_broadcast: ['open', 7],
  parcel_broadcast: ['open', 8],
}

/** Each service has its own word for the id. That of trips is shared by two. */
function jobIn({ data = '', tripId = '' }: Record<string, string>): Omit<Matter, 'topic'> {
  try {
    const { trip_id, parcel_id, cargo_id, details } = Object(JSON.parse(data))
    if (parcel_id) return { type: 8, id: parcel_id }
    if (cargo_id) return { type: 9, id: cargo_id }
    if (details?.id) return { type: 7, id: details.id }
    return { id: trip_id || tripId || undefined }
  } catch {
    return { id: tripId || undefined }
  }
}

/** What a notice on the phone's screen or a push message is about, whoever has written it; nothing where that is unknown. */
export function matterOf({ id = '', data = {} }: PushMessage): Matter | undefined {
  const [, own, ofType, job] = /^(\w+)\/(\d*)\/(.*)$/.exec(id) ?? []
  if (own) return { topic: own, type: ofType || undefined, id: job || undefined }
  const [topic, type] = (Object.hasOwn(PUSHED, data.type ?? '') && PUSHED[data.type ?? '']) || []
  return topic ? { topic, type, ...jobIn(data) } : undefined
}

/** Under which a push message shows. One that names no job keeps its own: it may be about any. */
export function noticeIdOf(message: PushMessage): string | undefined {
  const matter = matterOf(message)
  return matter?.id === undefined ? message.id : noticeId(matter)
}
