import { openJob } from '#/app/core/navigation/jobRoutes'
import { NavigationService } from '#/app/core/navigation/NavigationService'
import { store } from '#/app/core/store/store'
import { TRIP_TYPE_FOOD_DELIVERY } from '#/config/codes/Constants'
import type { CompanyConfig } from '#/config/company/CompanyConfig'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { isOnTrip } from '#/config/utils/isOnTrip'
import { startMQTTService } from '#/live/channel/LiveChannelService'
import { dropKeptJob, openActiveJob } from '#/live/events/compareNotes'
import { openKeptEnd } from '#/live/events/returnToWork'
import { type ActiveRide, DashboardApi } from '#/net/clients/DashboardApi'
import { RemoteLogger } from '#/net/reports/RemoteLogger'
import { MASK } from '#/net/reports/secrets'

function openOnlineHome(): void {
  const params = { selectedArray: store.getState().session.HomeArray }
  NavigationService.reset('Home', { screen: 'MainHome', params })
}

function openRunningTrip(ride: ActiveRide | undefined) {
  if (!openActiveJob(ride) && !dropKeptJob(ride)) openOnlineHome()
}

/** Without the server's word the phone goes by the job that it keeps itself. */
function openKeptTrip(): void {
  const { type = 0 } = store.getState().trip.currentTrip
  if (isOnTrip() && type !== TRIP_TYPE_FOOD_DELIVERY) openJob(type)
  else openOnlineHome()
}

function openSignedOut(config: CompanyConfig | undefined): void {
  const choosesLanguage =
    config?.signup_config?.multi_language === 'Y' && !store.getState().session.language_id
  NavigationService.reset(choosesLanguage ? 'ChangeLanguage' : 'IntroScreen')
}

/** Where the driver left off decides what he sees first. What follows on the server's reply is handed to `goOn`. */
export function openFirstScreen(goOn: (step: () => void) => void, config?: CompanyConfig) {
  const { session } = store.getState()
  // The attribute tells records of different companies apart; the key itself belongs in no log.
  if (session.company?.company_uuid || EditionConfig.uuid) RemoteLogger.setDefaultAttribute('apikey', MASK)

  const driver = session.user?.id
  if (!session.is_logged_in || !driver) return openSignedOut(config ?? session.company_config)
  RemoteLogger.setDefaultAttribute('headers.user_id', String(driver))
  RemoteLogger.setDefaultAttribute('driver_id', String(driver))
  if (!session.isOnline) return NavigationService.reset('Home')
  // He is at work on the end screen too, and requests must reach him there.
  if (openKeptEnd()) return startMQTTService()

  DashboardApi.getActiveRideAPI(
    { driver_id: driver },
    ride => goOn(() => openRunningTrip(ride)),
    () => goOn(openKeptTrip),
  )
}
