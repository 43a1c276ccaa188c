import { BuildSettings } from '#/base/BuildSettings'
import type { Id } from '#/base/ids'
import { objectStore } from '#/platform/objectStore'

/** How the keys of the pictures of one owner begin, such as "42/profile/driver/". */
export const getPrefixForProfile = (kind: string, owner: string): string =>
  `${BuildSettings.COMPANY_ID}/${kind}/${owner}/`

/** The same of one job, such as "42/parcel/5120/". */
export const getPrefixForTaxi = (kind: string, id: Id | undefined): string =>
  `${BuildSettings.COMPANY_ID}/${kind}/${id}/`

/** Removes a picture that nothing refers to any more. If that fails it stays, and the driver is not bothered. */
export function deleteImageFromS3(key: string): void {
  objectStore.delete(key).catch(error => console.debug(`${key} was not deleted`, error))
}
