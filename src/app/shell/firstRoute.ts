import { routesOfJob } from '#/app/core/navigation/jobRoutes'
import type { RouteName } from '#/app/core/navigation/RouteParams'
import { store } from '#/app/core/store/store'
import { keptRequests } from '#/live/events/keptRequests'
import { handleRedirection } from '#/live/notifications/handleRedirection'
import { declareLanguage } from '#/platform/application'
import type { PushMessage } from '#/platform/push'
import { untilLoaded } from '#/platform/untilLoaded'
import { Strings } from '#/strings/Strings'
import { StringTableSelector } from '#/strings/StringTableSelector'

export type FirstRoute = {
  name: RouteName
  /** All requests that wait, the lowest first. */
  popups?: { name: RouteName; params: object }[]
  /** What the tapped notification says of its trip. */
  notificationParams?: object
}

/** Where the application starts: at a pending request, else at what the tapped notification names, else "Splash". */
export function firstRoute(opening: PushMessage | null): FirstRoute {
  const popups = keptRequests().map(({ request: { type, isReminder, body } }) => {
    const routes = routesOfJob(type)
    return { name: (isReminder ? routes?.reminder : routes?.popup) ?? 'Splash', params: { body } }
  })
  const top = popups.at(-1)
  if (top) return { name: top.name, popups }

  const { route = 'Splash', params } = opening ? handleRedirection(opening) : {}
  return { name: route, notificationParams: params }
}

export async function speakDriversLanguage(): Promise<void> {
  Strings.setContent(StringTableSelector)
  const keyword = store.getState().session.language?.keyword ?? 'en'
  await Strings.setLanguage(keyword)
  declareLanguage(keyword in StringTableSelector ? keyword : 'en')
}

/** The live link and all that hangs on it. Only a driver who is online needs them at the start. */
export const loadWork = () => untilLoaded(() => import('./resumeWork'))

/** A request or a tapped notification skips the splash, and still needs the driver's language and the live link. */
export async function prepareFirstRoute({ name }: FirstRoute): Promise<void> {
  const { is_logged_in, isOnline } = store.getState().session
  const work = is_logged_in && isOnline ? loadWork() : undefined
  if (name === 'Splash') return
  await Promise.all([
    work?.then(({ startMQTTService }) => startMQTTService()),
    speakDriversLanguage().catch(error => console.log('No language for the first screen', error)),
  ])
}
