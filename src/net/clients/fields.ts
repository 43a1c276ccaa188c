import { BuildSettings } from '#/base/BuildSettings'
import type { Coordinates } from '#/base/geo'
import type { Id } from '#/base/ids'
import type { UserRecord } from '#/core/records/driver'
import { store } from '#/core/store/store'

/** The driver's company, or the build's company while he has none. */
export const companyId = (): Id =>
  store.getState().session.company?.company_id || BuildSettings.COMPANY_ID || '1'

/**
 * Reads the corners of an area, which the server writes as "latitude,longitude|latitude,longitude". Empty if it names
 * none.
 */
export function readCorners(geofence: string | undefined): Coordinates[] {
  const corners = String(geofence ?? '')
    .split('|')
    .map(corner => corner.split(','))
  return corners.flatMap(([latitude, longitude]) =>
    latitude && longitude
      ? { latitude: Number.parseFloat(latitude), longitude: Number.parseFloat(longitude) }
      : [],
  )
}

const asText = (value: unknown) => String(value ?? '')

/** Whether a record from the server has these values. A number and its text count as the same. */
export const holds = (record: object, values: object): boolean =>
  Object.entries(values).every(([name, value]) => asText(Object(record)[name]) === asText(value))

/** The server may send a user's password or its hash with the record. The application must not keep it. */
export const withoutPassword = <User extends UserRecord>(user: User): User =>
  Object.fromEntries(Object.entries(user).filter(([name]) => name !== 'password')) as User
