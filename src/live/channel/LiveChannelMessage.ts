import type { Id } from '#/base/ids'

/** The envelope of all that travels to the inbox of a driver, a rider or a customer, as JSON text. */
export type LiveChannelMessage = {
  to_id: Id
  /** The job that it concerns. */
  trip_id: Id
  /** JSON text of the event's own record. */
  body: string
  company_id: string
  eventName: string
}

/** Where a user of any kind gets his messages. */
export const UserInboxTopic = (companyId: Id | undefined, userId: Id | undefined): string =>
  `users/${companyId}/${userId}`
