import type { Id } from '#/base/ids'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { CHAT_ADD_MESSAGE } from '#/core/store/ActionTypes'
import { store } from '#/core/store/store'
import { serverTime } from '#/platform/phoneClock'

/** Adds a line, sent or received just now, to the chat of a trip. */
export function keepChatMessage(tripId: Id, sender: string, text: string): void {
  const _id = Math.random().toString(36).slice(2)
  store.dispatch({
    type: CHAT_ADD_MESSAGE,
    payload: { _id, text, createdAt: new Date(serverTime()), user: { _id: sender }, tripId },
  })
}

/** The job that a chat with these params is about: the one in hand where they name none. */
export const jobOfChat = (params: RouteParams['Chat']): Id =>
  params?.tripId ?? store.getState().trip.currentTrip.id ?? ''
