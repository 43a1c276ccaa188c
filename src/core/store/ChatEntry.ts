import type { Id } from '#/base/ids'

export type ChatEntry = {
  /** Unique until the application restarts. */
  _id: string
  text: string
  createdAt: Date
  /** The sender. */
  user: { _id: string }
  tripId: Id
}
