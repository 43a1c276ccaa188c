import { routesOfJob } from '#/app/core/navigation/jobRoutes'
import type { RouteName } from '#/app/core/navigation/RouteParams'
import { store } from '#/app/core/store/store'
import { handleRedirection } from '#/live/notifications/handleRedirection'
import type { PushMessage } from '#/platform/push'

export type FirstRoute = {
  name: RouteName
  /** What the tapped notification says of its trip. */
  notificationParams?: object
}

/** Where the application starts: at a pending request, else at what the tapped notification names, else "Splash". */
export function firstRoute(opening: PushMessage | null): FirstRoute {
  const { newTripRequest } = store.getState().trip
  if (newTripRequest?.body) return { name: routesOfJob(newTripRequest.type)?.popup ?? 'Splash' }

  const { route = 'Splash', params } = opening ? handleRedirection(opening) : {}
  return { name: route, notificationParams: params }
}
