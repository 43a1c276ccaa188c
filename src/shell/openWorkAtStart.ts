import type { Id } from '#/base/ids'
import { TRIP_TYPE_FOOD_DELIVERY } from '#/config/codes/Constants'
import { NavigationService } from '#/core/navigation/NavigationService'
import { store } from '#/core/store/store'
import { startMQTTService } from '#/live/channel/LiveChannelService'
import { isBehindOrder, openActiveOrKeptJob } from '#/live/inHand/compareNotes'
import { putDown } from '#/live/inHand/heldJobs'
import { openJob, openKeptEnd } from '#/live/inHand/workScreens'
import { type ActiveRide, DashboardApi } from '#/net/clients/DashboardApi'
import { isOnTrip } from '#/rules/isOnTrip'
import { showErrorToast } from '#/ui/dialogs/toasts'

export { startMQTTService }

function openOnlineHome(): void {
  const params = { selectedArray: store.getState().session.HomeArray }
  NavigationService.reset('Home', { screen: 'MainHome', params })
}

function openRunningTrip(ride: ActiveRide | undefined) {
  if (!openActiveOrKeptJob(ride)) openOnlineHome()
}

/**
 * If the server has refused or not answered, opens the job that the phone has kept. A food order does not open by
 * itself: the driver finds it in its list.
 */
function openKeptTrip(): void {
  const { currentTrip } = store.getState().trip
  if (isBehindOrder(currentTrip)) putDown()
  if (isOnTrip() && currentTrip.type !== TRIP_TYPE_FOOD_DELIVERY) openJob(currentTrip.type)
  else openOnlineHome()
}

/** Leads a driver who is online back to his work. Steps that follow on the server's reply are passed to `goOn`. */
export function openWorkAtStart(driver: Id, goOn: (step: () => void) => void): void {
  // A driver on the end screen of a job is still online, and must get requests there.
  if (openKeptEnd()) startMQTTService()
  else
    DashboardApi.findRideAtStart(
      { driver_id: driver },
      ride => goOn(() => openRunningTrip(ride)),
      (message, errorCode) =>
        goOn(() => {
          if (errorCode !== undefined) showErrorToast(message)
          openKeptTrip()
        }),
    )
}
