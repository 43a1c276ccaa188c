import { type Id, isSameId } from '#/base/ids'
import {
  NO_DATA_FOUND,
  RIDE_ALREADY_ACCEPTED,
  RIDE_ALREADY_CANCELED,
  RIDE_ALREADY_COMPLETED,
} from '#/config/codes/Constants'
import { store } from '#/core/store/store'

// Whether a job is still this driver's, by what the server says when it is asked for it.

const REFUSALS = [RIDE_ALREADY_CANCELED, RIDE_ALREADY_COMPLETED, RIDE_ALREADY_ACCEPTED, NO_DATA_FOUND]

/** For the driver that its record names. One that names nobody is his. */
export const isAnothers = (driver: Id | null | undefined): boolean =>
  !!driver && !isSameId(driver, store.getState().session.user?.id)

/** For the code of a refusal to show it. */
export const isLostBy = (errorCode: number | undefined): boolean =>
  errorCode !== undefined && REFUSALS.includes(errorCode)
