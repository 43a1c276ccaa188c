import type { Id } from '#/base/ids'
import { NavigationService } from '#/core/navigation/NavigationService'
import { store } from '#/core/store/store'
import { startMQTTService } from '#/live/channel/LiveChannelService'
import { openActiveOrKeptWork, openKeptWork } from '#/live/inHand/compareNotes'
import { openKeptEnd } from '#/live/inHand/workScreens'
import { DashboardApi } from '#/net/clients/DashboardApi'
import { showErrorToast } from '#/ui/dialogs/toasts'

export { startMQTTService }

function openOnlineHome(): void {
  const params = { selectedArray: store.getState().session.HomeArray }
  NavigationService.reset('Home', { screen: 'MainHome', params })
}

/** Leads a driver who is online back to his work. Steps that follow on the server's reply are passed to `goOn`. */
export function openWorkAtStart(driver: Id, goOn: (step: () => void) => void): void {
  // A driver on the end screen of a job is still online, and must get requests there.
  if (openKeptEnd()) startMQTTService()
  else
    DashboardApi.findRideAtStart(
      { driver_id: driver },
      ride => goOn(() => openActiveOrKeptWork(ride) || openOnlineHome()),
      (message, errorCode) =>
        goOn(() => {
          if (errorCode !== undefined) showErrorToast(message)
          openKeptWork() || openOnlineHome()
        }),
    )
}
