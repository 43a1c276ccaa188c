import { RunSettings } from '#/base/BuildSettings'
import type { ChatKeys, ChatService, OnRestoreId } from './ChatService'

/** Loads the chat service that the build names: the web widget, or else the desk of the local back end. */
export async function openChatService(keys: ChatKeys, onRestoreId: OnRestoreId): Promise<ChatService> {
  const { CHAT_URL, CHAT_DESK_URL } = RunSettings
  if (CHAT_URL) return (await import('./widgetChat')).widgetChat(CHAT_URL, keys, onRestoreId)
  if (CHAT_DESK_URL) return (await import('./deskChat')).deskChat(CHAT_DESK_URL, keys, onRestoreId)
  throw new Error('The build names no address for the support chat')
}
