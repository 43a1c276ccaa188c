/**
 * As literal types, these tell the chat actions apart in `Action`.
 */
export const CHAT_ADD_MESSAGE = 'chat_add_message'
/**
 * Sent without a payload.
 */
export const CHAT_CLEAR_ALL_MESSAGE = 'chat_clear_all_message'
