import type { Id } from '#/app/store/SessionRecord'

/** Going online and offline, and the time between. */
export const DriverHomeApi = {
  /** Always resolves. There is no time to report before a driver can go online. */
  async updateOnlineHrs(_isGoingOffline: boolean, _driverId: Id): Promise<void> {},
}
