import { store } from '#/app/core/store/store'
import { formatDateForceEn } from '#/config/utils/dates'
import { liveState } from '#/live/channel/liveState'
import { DriverHomeApi } from '#/net/clients/DriverHomeApi'
import { OnlineHoursStore } from './OnlineHoursStore'
import { unixSeconds } from './onlineBeat'

let isClosingDay = false

/** Unix seconds of the midnight after a time. */
function nextMidnight(time: number): number {
  const date = new Date(time * 1000)
  return Math.floor(new Date(date.getFullYear(), date.getMonth(), date.getDate() + 1).getTime() / 1000)
}

/** A link that is up is online time; as a rule its period goes on from midnight by itself. */
async function reopen(): Promise<void> {
  if (!(await liveState.bridge?.isConnected())) return
  const start = await OnlineHoursStore.addOnlineEntry()
  if (start) liveState.onlineHoursStamp = start
}

async function closeDay(day: number, midnight: number): Promise<void> {
  const hours = await OnlineHoursStore.getUncountedHours({ until: midnight })
  // What began since may itself be on a day that is over.
  const latest = await OnlineHoursStore.getLastOnlineHoursTimestamp()
  liveState.onlineHoursStamp = latest >= midnight ? latest : unixSeconds()

  const forget = async () => {
    await OnlineHoursStore.deleteOnlineHours(hours)
    await reopen()
  }
  if (hours.seconds <= 0) return forget()
  DriverHomeApi.updateOnlineHrsApi(
    {
      driver_id: store.getState().session.user?.id,
      hours: hours.seconds,
      date: formatDateForceEn(day, 'YYYY-MM-DD'),
    },
    forget,
    () => OnlineHoursStore.updateOnlineHoursIsCalculated(0, hours),
  )
}

/** Reports the online time of a day that is over, and begins a new one. */
export async function rollOverOnlineHours(): Promise<void> {
  const day = liveState.onlineHoursStamp
  const midnight = nextMidnight(day)
  if (day <= 0 || unixSeconds() < midnight || isClosingDay) return
  isClosingDay = true
  try {
    await closeDay(day, midnight)
  } finally {
    isClosingDay = false
  }
}
