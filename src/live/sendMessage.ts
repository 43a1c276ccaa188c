import type { Id } from '#/app/store/SessionRecord'
import { SocketEvents } from '#/net/SocketEvents'
import { publishToPeer } from './publishToPeer'

/** Sends a line of the chat to the rider or customer. */
export function sendMessage({ to_id, tripId, message }: { to_id: Id; tripId: Id; message: string }): void {
  publishToPeer(SocketEvents.SOCKET_ON_CHAT_ON_MESSAGE_RECEIVE, tripId, to_id, { message, to_id })
}
