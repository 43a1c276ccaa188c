import type { Id } from '#/base/ids'

/** A message to the inbox of a driver, a rider or another customer. It is sent as JSON text. */
export type LiveChannelMessage = {
  to_id: Id
  /** The job that the message is about. */
  trip_id: Id
  /** JSON text of the event's own record. */
  body: string
  company_id: string
  eventName: string
}

/** The topic of a user's inbox, be he a driver or a customer. */
export const UserInboxTopic = (companyId: Id | undefined, userId: Id | undefined): string =>
  `users/${companyId}/${userId}`
