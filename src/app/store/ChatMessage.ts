import type { Id } from './SessionRecord'

export type ChatMessage = {
  /** Unique within the run. */
  _id: string
  text: string
  createdAt: Date
  /** The sender. */
  user: { _id: string }
  tripId: Id
}
