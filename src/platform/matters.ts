// Says what a notice is about: a topic and a job. The application and the service worker make the notice's id from that
// in the same way. So if the platform's push message and the application tell the same news, the driver sees only one
// notice.
import type { Id } from '#/base/ids'
import type { PushMessage } from './pushMessage'

/** A topic, and the job's type and id. Some messages leave out the service, or do not say which job they mean. */
export type Matter = { topic: string; type?: Id; id?: Id }

/** The id of the notice on the phone's screen. A notice replaces an earlier one with the same id. */
export const noticeId = ({ topic, type = '', id = '' }: Matter): string => `${topic}/${type}/${id}`

/** The types of the platform's push messages about jobs. Each has its topic, and the service if the type implies one. */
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

/**
 * The job that a push message names. Each service has its own field for the id; `trip_id` may be a taxi ride or a rental.
 */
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

/**
 * What a notice on the phone's screen or a push message is about, whether it comes from the application or the platform.
 * `undefined` if that is unknown.
 */
export function matterOf({ id = '', data = {} }: PushMessage): Matter | undefined {
  const [, own, ofType, job] = /^(\w+)\/(\d*)\/(.*)$/.exec(id) ?? []
  if (own) return { topic: own, type: ofType || undefined, id: job || undefined }
  const [topic, type] = (Object.hasOwn(PUSHED, data.type ?? '') && PUSHED[data.type ?? '']) || []
  return topic ? { topic, type, ...jobIn(data) } : undefined
}

/**
 * The id of the notice for a push message. A message that names no job keeps its own id, because it may be about any job.
 */
export function noticeIdOf(message: PushMessage): string | undefined {
  const matter = matterOf(message)
  return matter?.id === undefined ? message.id : noticeId(matter)
}
