import type { Id } from '#/app/store/SessionRecord'
import { store } from '#/app/store/store'
import { type LiveChannelMessage, UserInboxTopic } from './LiveChannelMessage'
import { liveState } from './liveState'

/** Hands an event to the application of a rider or customer. What finds the link down is lost. */
export function publishToPeer(eventName: string, trip_id: Id, to_id: Id, record: object): void {
  const { user, company } = store.getState().session
  const message: LiveChannelMessage = {
    to_id,
    trip_id,
    body: JSON.stringify({ ...record, from_id: user?.id }),
    company_id: String(company?.company_id || 1),
    eventName,
  }
  liveState.bridge
    ?.publish(UserInboxTopic(company?.company_id, to_id), JSON.stringify(message))
    .catch(error => console.log('Not published', eventName, error))
}
