import { OnlineHoursStore } from '#/core/hours/OnlineHoursStore'
import { startOfDay, unixSeconds } from '#/core/hours/onlineBeat'
import { liveState } from '#/live/channel/liveState'
import { DriverHomeApi } from '#/net/clients/DriverHomeApi'

/** While the link is up a period must be open. Usually the one that was cut at midnight still is. */
async function reopen(): Promise<void> {
  if (!(await liveState.bridge?.isConnected())) return
  const start = await OnlineHoursStore.addOnlineEntry()
  if (start) liveState.onlineHoursStamp = start
}

/** Reports the online time of the days that are over, and begins a new one. */
export async function rollOverOnlineHours(): Promise<void> {
  const now = unixSeconds()
  const today = startOfDay(now)
  if (liveState.onlineHoursStamp <= 0 || liveState.onlineHoursStamp >= today) return
  // Set before the report, so that the positions which come meanwhile start no second one.
  liveState.onlineHoursStamp = now
  await DriverHomeApi.reportOnlineHours({ until: today })
  await reopen()
}
