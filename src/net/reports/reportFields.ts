import type { Coordinates } from '#/base/geo'
import { COMMON_USER_TYPE_DRIVER } from '#/config/codes/Constants'
import { NavigationService } from '#/core/navigation/NavigationService'
import { getDeviceType } from '#/rules/getDeviceType'

/** Tells the server which kind of client this is. */
const PLATFORM = 'driver_web'

/** What each request and each error report says about the application. Only requests add the driver's position. */
export const appInfo = (networkType: string, position?: Coordinates) => ({
  user_type: COMMON_USER_TYPE_DRIVER,
  ...position,
  device_type: getDeviceType(),
  platform: PLATFORM,
  screen: NavigationService.getRoute()?.name ?? '',
  network_type: networkType,
})

/** An error as text for a report. JSON would lose an error's name and message and leave only "{}". */
export function errorText(error: unknown): string {
  if (typeof error === 'string') return error
  let text: string | undefined
  try {
    text = JSON.stringify(error)
  } catch {
    // A record with a circular reference cannot be written as JSON.
  }
  return text === undefined || text === '{}' ? String(error) : text
}
