import { OnlineHoursStore } from '#/core/hours/OnlineHoursStore'
import { startOfDay, unixSeconds } from '#/core/hours/onlineBeat'
import { liveState } from '#/live/channel/liveState'
import { DriverHomeApi } from '#/net/clients/DriverHomeApi'

/** Opens an online period if the link is up and none is open. Usually one is: the part that began at midnight. */
async function reopen(): Promise<void> {
  if (!(await liveState.bridge?.isConnected())) return
  const start = await OnlineHoursStore.addOnlineEntry()
  if (start) liveState.onlineHoursStamp = start
}

/** If a new day has begun, reports the online hours of the days before it and starts counting anew. */
export async function rollOverOnlineHours(): Promise<void> {
  const now = unixSeconds()
  const today = startOfDay(now)
  if (liveState.onlineHoursStamp <= 0 || liveState.onlineHoursStamp >= today) return
  // Set before the report is sent. Otherwise the positions that come meanwhile would start a second report.
  liveState.onlineHoursStamp = now
  await DriverHomeApi.reportOnlineHours({ until: today })
  await reopen()
}
