import type { PushMessage } from '#/platform/pushMessage'

export type ChatKeys = { APP_ID: string; APP_KEY: string }

/** Who chats. With `restoreId` the service finds his earlier conversations. */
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
  /** Puts the conversations away, if they show. */
  close(): void
  /** Tells the driver of an answer that came as a push message. */
  announce(message: PushMessage): Promise<void>
  reset(): Promise<void>
}

/** Hears that the service has made a restore id for the user of this external id. */
export type OnRestoreId = (restoreId: string, externalId: string) => void
