import { NavigationService } from '#/app/core/navigation/NavigationService'
import type { RouteName } from '#/app/core/navigation/RouteParams'
import { store } from '#/app/core/store/store'
import {
  TRIP_TYPE_CARGO,
  TRIP_TYPE_FOOD_DELIVERY,
  TRIP_TYPE_NORMAL,
  TRIP_TYPE_PARCEL_DELIVERY,
  TRIP_TYPE_RENTAL,
} from '#/config/codes/Constants'
import type { CompanyConfig } from '#/config/company/CompanyConfig'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { isOnTrip } from '#/config/utils/isOnTrip'
import { dropTrip } from '#/live/events/dropTrip'
import { type ActiveRide, DashboardApi } from '#/net/clients/DashboardApi'
import { RemoteLogger } from '#/net/reports/RemoteLogger'
import { MASK } from '#/net/reports/secrets'

const ON_TRIP_ROUTES: { readonly [type: number]: RouteName | undefined } = {
  [TRIP_TYPE_NORMAL]: 'OnTrip',
  [TRIP_TYPE_RENTAL]: 'RentalOnTrip',
  [TRIP_TYPE_PARCEL_DELIVERY]: 'ParcelOnTrip',
}

function openOnlineHome(): void {
  const params = { selectedArray: store.getState().session.HomeArray }
  NavigationService.reset('Home', { screen: 'MainHome', params })
}

function openRunningTrip(ride: ActiveRide | undefined) {
  const type = ride?.id ? Number(ride.type) : undefined
  const route = type && ON_TRIP_ROUTES[type]
  if (route) return NavigationService.reset(route, { trip: { id: ride?.id } })
  // The server knows of no job to go back to here: what the phone still keeps of one is over.
  dropTrip({ keepsRoad: type === TRIP_TYPE_CARGO || type === TRIP_TYPE_FOOD_DELIVERY })
  // He had accepted the next trip already. Its screen leads to the rider, or frees him when it is over too.
  const { currentTrip } = store.getState().trip
  if (!type && currentTrip.id) NavigationService.reset('OnTrip', { trip: { id: currentTrip.id } })
  else openOnlineHome()
}

/** Without the server's word the phone goes by the job that it keeps itself. */
function openKeptTrip(): void {
  const { type = 0 } = store.getState().trip.currentTrip
  const route = type === TRIP_TYPE_CARGO ? 'CargoOnTrip' : ON_TRIP_ROUTES[type]
  if (isOnTrip() && route) NavigationService.reset(route)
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
