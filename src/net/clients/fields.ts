import { BuildSettings } from '#/base/BuildSettings'
import type { Coordinates } from '#/base/geo'
import type { Id } from '#/base/ids'
import type { UserRecord } from '#/core/records/driver'
import { store } from '#/core/store/store'

/** The driver's company, or that of the build while he has none. */
export const companyId = (): Id =>
  store.getState().session.company?.company_id || BuildSettings.COMPANY_ID || '1'

/** The corners of an area that the server writes as "latitude,longitude|latitude,longitude"; none where it names none. */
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

/** Whether a record of the server has these values, be they numbers or texts. */
export const holds = (record: object, values: object): boolean =>
  Object.entries(values).every(([name, value]) => asText(Object(record)[name]) === asText(value))

/** The server may send a user's password along, if only its hash. The application must not keep it. */
export const withoutPassword = <User extends UserRecord>(user: User): User =>
  Object.fromEntries(Object.entries(user).filter(([name]) => name !== 'password')) as User
