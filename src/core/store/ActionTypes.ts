export const CHAT_ADD_MESSAGE = 'chat_add_message'
