import { isSameId } from '#/base/ids'
import { store } from '#/core/store/store'
import { goOnlineForWork } from '#/live/channel/goOnlineForWork'
import { isCalledToWork, nameOf, openActiveOrKeptWork, putRight } from '#/live/inHand/compareNotes'
import { workInHand } from '#/live/inHand/heldJobs'
import { readLists } from '#/live/inHand/readLists'
import { openHome } from '#/live/inHand/workScreens'
import { type ActiveRide, DashboardApi } from '#/net/clients/DashboardApi'
import type { Turns } from '#/ui/turns'

/** Asks the server for the driver's running job, and leads him back to it. `turns` are those of his home. */
export function getActiveRide(turns: Turns): void {
  const driver = store.getState().session.user?.id
  if (!driver) return
  const turn = turns.next(() => getActiveRide(turns))
  /** Meanwhile the driver may have signed out, or gone online himself. */
  function isWaiting(): boolean {
    const { user, isOnline } = store.getState().session
    return isSameId(user?.id, driver) && !isOnline
  }
  async function follow(ride: ActiveRide | undefined): Promise<void> {
    if (!isWaiting()) return
    if (!isCalledToWork(ride)) {
      await Promise.all([putRight(ride), readLists({ active: nameOf(ride) })])
      // If the driver has left his work himself, he goes back to it when he wants to.
      const { hasLeftWork } = store.getState().session
      if (!isWaiting() || hasLeftWork || workInHand().length === 0) return
    }
    goOnlineForWork([Number(ride?.type)])
    if (!openActiveOrKeptWork(ride)) openHome()
  }
  DashboardApi.getActiveRideAPI({ driver_id: driver }, follow, turn.hasFailed)
}
