import { type Id, isSameId } from '#/base/ids'
import {
  NO_DATA_FOUND,
  RIDE_ALREADY_ACCEPTED,
  RIDE_ALREADY_CANCELED,
  RIDE_ALREADY_COMPLETED,
  STATUS_ADMIN_CENCELED,
  STATUS_NO_DRIVERS,
  STATUS_PROCESSING,
  STATUS_RIDE_CANCELED,
} from '#/config/codes/Constants'
import { store } from '#/core/store/store'

// Whether a job is still this driver's, by what the server says when it is asked for it.

const REFUSALS = [RIDE_ALREADY_CANCELED, RIDE_ALREADY_COMPLETED, RIDE_ALREADY_ACCEPTED, NO_DATA_FOUND]

/** For the driver that its record names. One that names nobody is his. */
export const isAnothers = (driver: Id | null | undefined): boolean =>
  !!driver && !isSameId(driver, store.getState().session.user?.id)

const TAKEN_AWAY = [STATUS_PROCESSING, STATUS_NO_DRIVERS, STATUS_RIDE_CANCELED, STATUS_ADMIN_CENCELED]

/** Whether somebody else has called the job off. What the driver has ended himself is no news to him. */
export const isTakenAway = (status: number): boolean => TAKEN_AWAY.includes(status)

/** For the code of a refusal to show it. */
export const isLostBy = (errorCode: number | undefined): boolean =>
  errorCode !== undefined && REFUSALS.includes(errorCode)
