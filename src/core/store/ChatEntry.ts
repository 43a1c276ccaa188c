import type { Id } from '#/base/ids'

export type ChatEntry = {
  /** Unique within the run. */
  _id: string
  text: string
  createdAt: Date
  /** The sender. */
  user: { _id: string }
  tripId: Id
}
