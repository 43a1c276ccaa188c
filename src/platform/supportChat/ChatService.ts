import type { PushMessage } from '#/platform/pushMessage'

export type ChatKeys = { APP_ID: string; APP_KEY: string }

/** The driver, as the chat service knows him. With `restoreId` it finds his earlier conversations. */
export type ChatUser = {
  externalId: string
  restoreId?: string
  firstName?: string
  lastName?: string
  email?: string
  phoneCountryCode?: string
  phone?: string
  pushToken?: string
  properties: Record<string, string>
}

/** A support-chat service on this phone. */
export type ChatService = {
  identify(user: ChatUser): Promise<void>
  /** Opens the conversations, or only those of one topic. */
  show(topic?: string): Promise<void>
  /** Closes the chat, if it is open. */
  close(): void
  /** Shows the driver an answer from support that came as a push message. */
  announce(message: PushMessage): Promise<void>
  reset(): Promise<void>
}

/** Called when the service has made a restore id for the user with this external id. */
export type OnRestoreId = (restoreId: string, externalId: string) => void
