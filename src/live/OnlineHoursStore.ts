import type { Id } from '#/app/store/SessionRecord'

/** Online time on its way to the server. Until it is settled, no other report holds the same seconds. */
export type UncountedHours = {
  seconds: number
  /** The table's rows that make up these seconds. */
  rows: readonly number[]
}

/**
 * The periods in which drivers were online, kept on the phone. All operations belong to the driver who is signed in,
 * or else to the one named, and always settle.
 */
export const OnlineHoursStore = {
  /** Start of the latest period in Unix seconds, 0 without one. */
  async getLastOnlineHoursTimestamp(): Promise<number> {
    return 0
  },

  /** Opens a period and tells its start, or nothing when one is open already. */
  async addOnlineEntry(): Promise<number | undefined> {
    return undefined
  },

  /** Closes the open period, if there is one. */
  async addOfflineEntry(_driverId?: Id): Promise<void> {},

  /**
   * Takes the time that no report has told the server yet, up to now. A driver who goes offline has his period closed;
   * otherwise it goes on as a new one. Settle what you got with `updateOnlineHoursIsCalculated`.
   */
  async getUncountedHours(
    _options: { isGoingOffline?: boolean; driverId?: Id } = {},
  ): Promise<UncountedHours> {
    return { seconds: 0, rows: [] }
  },

  /** 1 when the server has taken these hours; 0 when it has not, so that the next report holds them. */
  async updateOnlineHoursIsCalculated(_isCalculated: 0 | 1, _hours: UncountedHours): Promise<void> {},

  /** Deletes what a report about a finished day held. */
  async deleteOnlineHours(_hours: UncountedHours): Promise<void> {},

  /** Whole online seconds: all, or only those not reported, or those of periods that began before a Unix second. */
  async getTotalOnlineHours(_onlyUncounted?: boolean, _before?: number, _driverId?: Id): Promise<number> {
    return 0
  },
}
