import { openJob, routesOfJob } from '#/app/core/navigation/jobRoutes'
import { NavigationService } from '#/app/core/navigation/NavigationService'
import { store } from '#/app/core/store/store'
import { TRIP_TYPE_FOOD_DELIVERY } from '#/config/codes/Constants'
import type { CompanyConfig } from '#/config/company/CompanyConfig'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { isOnTrip } from '#/config/utils/isOnTrip'
import { dropTrip } from '#/live/events/dropTrip'
import { type ActiveRide, DashboardApi } from '#/net/clients/DashboardApi'
import { RemoteLogger } from '#/net/reports/RemoteLogger'
import { MASK } from '#/net/reports/secrets'

function openOnlineHome(): void {
  const params = { selectedArray: store.getState().session.HomeArray }
  NavigationService.reset('Home', { screen: 'MainHome', params })
}

function openRunningTrip(ride: ActiveRide | undefined) {
  const type = ride?.id ? Number(ride.type) : undefined
  const routes = routesOfJob(type)
  if (ride?.id && routes && !routes.isOpenedFromList) return openJob(type, { id: ride.id })
  // The server knows of no job to go back to here: what the phone still keeps of one is over.
  dropTrip({ keepsRoad: !!routes })
  // He had accepted the next trip already. Its screen leads to the rider, or frees him when it is over too.
  const { currentTrip } = store.getState().trip
  if (!type && currentTrip.id) openJob(currentTrip.type, { id: currentTrip.id })
  else openOnlineHome()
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

  DashboardApi.getActiveRideAPI(
    { driver_id: driver },
    ride => goOn(() => openRunningTrip(ride)),
    () => goOn(openKeptTrip),
  )
}
