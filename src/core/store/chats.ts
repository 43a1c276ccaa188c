/*
 * Holds the chat lines in the store as one flat list, and gathers those kept in the job notes,
 * with their dates made into `Date` objects again.
 */
import { CHAT_ADD_MESSAGE, CHAT_CLEAR_ALL_MESSAGE } from './ActionTypes'
import { type Action, RESTORE_SLICES } from './actions'
import type { ChatEntry } from './ChatEntry'
import type { TripSlice } from './TripSlice'

/** The lines that are kept with the notes on their jobs. */
export const keptLines = (trip: TripSlice | undefined): ChatEntry[] =>
  Object.values(trip?.jobNotes ?? {})
    .flatMap(notes => notes?.chat ?? [])
    .map(line => ({ ...line, createdAt: new Date(line.createdAt) }))

type Chats = { chats: ChatEntry[] }

export function chats(state: Chats = { chats: [] }, action: Action): Chats {
  if (action.type === CHAT_CLEAR_ALL_MESSAGE) return { chats: [] }
  // A restore without chats leaves the list as it is.
  if (action.type === RESTORE_SLICES) return action.payload.chats ?? state
  return action.type === CHAT_ADD_MESSAGE ? { chats: [...state.chats, action.payload] } : state
}
