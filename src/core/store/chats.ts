import { CHAT_ADD_MESSAGE, CHAT_CLEAR_ALL_MESSAGE } from './ActionTypes'
import { type Action, RESTORE_SLICES } from './actions'
import type { ChatEntry } from './ChatEntry'

type Chats = { chats: ChatEntry[] }

export function chats(state: Chats = { chats: [] }, action: Action): Chats {
  if (action.type === CHAT_CLEAR_ALL_MESSAGE) return { chats: [] }
  if (action.type === RESTORE_SLICES) return action.payload.chats ?? state
  return action.type === CHAT_ADD_MESSAGE ? { chats: [...state.chats, action.payload] } : state
}
