import type { PushMessage } from '#/platform/pushMessage'

/** Whether a push message comes from the support chat, and not from the platform. */
export const isChatMessage = ({ data }: PushMessage): boolean => data?.source === 'support_chat'
