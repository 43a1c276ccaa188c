import { CHAT_ADD_MESSAGE, CHAT_CLEAR_ALL_MESSAGE } from './ActionTypes'
import type { Action } from './actions'
import type { ChatEntry } from './ChatEntry'

type Chats = { chats: ChatEntry[] }

export function chats(state: Chats = { chats: [] }, action: Action): Chats {
  if (action.type === CHAT_CLEAR_ALL_MESSAGE) return { chats: [] }
  return action.type === CHAT_ADD_MESSAGE ? { chats: [...state.chats, action.payload] } : state
}
