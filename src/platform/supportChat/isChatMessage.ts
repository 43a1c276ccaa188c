import type { PushMessage } from '#/platform/pushMessage'

/** Whether a push message is the support chat's own, and none of the platform's. */
export const isChatMessage = ({ data }: PushMessage): boolean => data?.source === 'support_chat'
