import { mixTime } from '#/base/mixTime'
import { serverTime } from '#/platform/phoneClock'

/**
 * A new value for the `validation` header. It contains the server's time, because a server may refuse a request whose
 * time is far from its own.
 */
export const getEncryptedTimeStamp = (): string => mixTime(serverTime())
