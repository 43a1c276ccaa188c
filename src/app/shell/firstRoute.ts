import type { RouteName } from '#/app/core/navigation/RouteParams'
import { store } from '#/app/core/store/store'
import {
  TRIP_TYPE_CARGO,
  TRIP_TYPE_FOOD_DELIVERY,
  TRIP_TYPE_NORMAL,
  TRIP_TYPE_PARCEL_DELIVERY,
  TRIP_TYPE_RENTAL,
} from '#/config/codes/Constants'
import { handleRedirection } from '#/live/notifications/handleRedirection'
import type { PushMessage } from '#/platform/push'

export type FirstRoute = {
  name: RouteName
  /** What the tapped notification says of its trip. */
  notificationParams?: object
}

const REQUEST_POPUPS: ReadonlyMap<unknown, RouteName> = new Map([
  [TRIP_TYPE_NORMAL, 'NewRequestScreen'],
  [TRIP_TYPE_RENTAL, 'RentalNewRequest'],
  [TRIP_TYPE_PARCEL_DELIVERY, 'ParcelNewRequest'],
  [TRIP_TYPE_CARGO, 'CargoNewRequest'],
  [TRIP_TYPE_FOOD_DELIVERY, 'FoodNewRequest'],
])

const popupNames = new Set<string | undefined>([
  ...REQUEST_POPUPS.values(),
  'ScheduleReminder',
  'ParcelScheduleReminder',
])

/** Whether the route shows a request or a reminder that waits for the driver's answer. */
export const isRequestPopup = (route: string | undefined): boolean => popupNames.has(route)

/** Where the application starts: at a pending request, else at what the tapped notification names, else "Splash". */
export function firstRoute(opening: PushMessage | null): FirstRoute {
  const { newTripRequest } = store.getState().trip
  if (newTripRequest?.body) return { name: REQUEST_POPUPS.get(newTripRequest.type) ?? 'Splash' }

  const { route = 'Splash', params } = opening ? handleRedirection(opening) : {}
  return { name: route, notificationParams: params }
}
