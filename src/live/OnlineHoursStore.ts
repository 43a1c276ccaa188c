import type { Id } from '#/app/store/SessionRecord'

/** The periods in which drivers were online, kept on the phone. */
export const OnlineHoursStore = {
  /** Closes the driver's open period. Nobody has one before drivers can go online. */
  async addOfflineEntry(_driverId?: Id): Promise<void> {},
}
