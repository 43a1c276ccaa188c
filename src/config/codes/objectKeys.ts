import { BuildSettings } from '#/base/BuildSettings'
import type { Id } from '#/base/ids'
import { objectStore } from '#/platform/objectStore'

/** The folder for the uploaded pictures of a driver or the like, such as "42/profile/driver/". */
export const getPrefixForProfile = (kind: string, owner: string): string =>
  `${BuildSettings.COMPANY_ID}/${kind}/${owner}/`

/** The folder for the uploaded pictures of one job, such as "42/parcel/5120/". */
export const getPrefixForTaxi = (kind: string, id: Id | undefined): string =>
  `${BuildSettings.COMPANY_ID}/${kind}/${id}/`

/**
 * Deletes an uploaded picture that is no longer used. If that fails, the picture stays there and the driver is not told.
 */
export function deleteImageFromS3(key: string): void {
  objectStore.delete(key).catch(error => console.debug(`${key} was not deleted`, error))
}
