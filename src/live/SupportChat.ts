/** The chat with the company's support. */
export const SupportChat = {
  /** Forgets who chatted. Nobody can before the chat opens anywhere. */
  clearFreshchat(): void {},
}
