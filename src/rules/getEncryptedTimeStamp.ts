import { mixTime } from '#/base/mixTime'
import { serverTime } from '#/platform/phoneClock'

/** A new value for the `validation` header. A server may refuse what seems to come from another hour. */
export const getEncryptedTimeStamp = (): string => mixTime(serverTime())
