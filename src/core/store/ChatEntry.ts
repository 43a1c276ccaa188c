import type { Id } from '#/base/ids'

export type ChatEntry = {
  /** A random text. */
  _id: string
  text: string
  createdAt: Date
  /** The sender. */
  user: { _id: string }
  tripId: Id
}
