/*
 * Describes the request for one page of a user's notices, chosen by `start` and `limit`. In the
 * answer the data, the list and the `is_last` flag may each be missing, so a caller has to allow
 * for that.
 */
import type { Id } from '#/base/ids'
import type { Numeric } from '#/config/codes/TripPricing'
import { ApiEndpoints } from '#/net/request/ApiEndpoints'
import { data, messageAndCode, operation, params } from '#/net/request/operation'

/** `date` is Unix time, in seconds or in milliseconds. */
export type NotificationRecord = { title?: string; message?: string; date?: Numeric }

export const notificationApi = {
  getNotifications: operation({
    method: 'get',
    endPoint: ApiEndpoints.API_NOTIFICATION_LIST,
    baseUrl: ApiEndpoints.BASE_URL_BASE,
    send: params<{ user_id?: Id; user_type: string; start: number; limit: number }>,
    answer: data<{ notifications?: NotificationRecord[]; is_last?: string } | undefined>,
    failure: messageAndCode,
    toast: 'code',
  }),
}
