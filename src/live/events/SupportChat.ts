/** The chat with the company's support. It opens nowhere yet: the menu offers it only to editions that have its keys. */
export const SupportChat = {
  /** Makes the chat ready for the driver. */
  configureFreshchat(): void {},
  showFreshchatConversations(): void {},
  /** Forgets who chatted. */
  clearFreshchat(): void {},
}
