import { EditionConfig } from '#/config/edition/EditionConfig'
import { store } from '#/core/store/store'
import { secondsWaited, unixNow } from '#/jobs/OnTrip/waitingPeriods'

/** What the counter of the screen shows: the waiting that is charged, else the time since the driver arrived. */
export function waitedSeconds(status: number): number {
  if (EditionConfig.waitingTimerEnabled) return secondsWaited(status)
  const { tripArrivedTime } = store.getState().session
  return tripArrivedTime ? Math.max(unixNow() - tripArrivedTime, 0) : 0
}
