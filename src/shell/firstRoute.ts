import { driversLanguage, speak } from '#/core/language'
import { routesOfJob } from '#/core/navigation/jobRoutes'
import type { RouteName } from '#/core/navigation/RouteParams'
import { store } from '#/core/store/store'
import { keptRequests } from '#/live/inHand/keptRequests'
import { handleRedirection } from '#/live/notifications/handleRedirection'
import { askAgainLater } from '#/net/request/openCalls'
import { onExit } from '#/platform/application'
import type { PushMessage } from '#/platform/push'
import { whenReachable } from '#/platform/reachability'
import { untilLoaded } from '#/platform/untilLoaded'
import { Strings } from '#/strings/Strings'
import { StringTableSelector } from '#/strings/StringTableSelector'

export type FirstRoute = {
  name: RouteName
  /** All requests that wait for an answer. The last one is on top. */
  popups?: { name: RouteName; params: object }[]
  /** What the tapped notification tells about its trip. */
  notificationParams?: object
}

/**
 * The route with which the application starts: a request that waits for an answer, else the screen for the tapped
 * notification, else "Splash".
 */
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

/**
 * Loads the driver's language for dates. Usually the homes do that, but the application may start with a request or the
 * end of a job.
 */
async function prepareDates(): Promise<void> {
  const { language, is_logged_in } = store.getState().session
  if (!is_logged_in || !language || language.keyword === 'en') return
  await import('#/ui/screen/useDateLocale').then(
    ({ writeDatesIn }) => writeDatesIn(language),
    error => console.log('Dates stay in English', error),
  )
}

let stopWaiting = () => {}
onExit(() => stopWaiting())

async function fetchWords(): Promise<void> {
  stopWaiting()
  try {
    await Strings.fetchLanguage(driversLanguage())
  } catch {
    stopWaiting = whenReachable(fetchWords)
  }
}

/**
 * Milliseconds for which the start waits for the texts in the driver's language. If they come later, they are used when
 * all screens are next drawn anew.
 */
const LONGEST_WAIT = 3000

export async function speakDriversLanguage(): Promise<void> {
  Strings.setContent(StringTableSelector)
  await Promise.race([
    Promise.all([fetchWords(), prepareDates()]),
    new Promise(resolve => setTimeout(resolve, LONGEST_WAIT)),
  ])
  speak()
}

/** Loads the live link and all that belongs to it. Only a driver who is online needs it at the start. */
export const loadWork = () => untilLoaded(() => import('./openWorkAtStart'))

/**
 * If the application starts with a request or a tapped notification, there is no splash. So this prepares the driver's
 * language and the live link.
 */
export async function prepareFirstRoute({ name }: FirstRoute): Promise<void> {
  const { is_logged_in, isOnline } = store.getState().session
  const work = is_logged_in && isOnline ? loadWork() : undefined
  // The last page may have ended while it waited for the answer to a step or an accept. The server may still act on that.
  if (work) askAgainLater()
  if (name === 'Splash') return
  await Promise.all([work?.then(({ startMQTTService }) => startMQTTService()), speakDriversLanguage()])
}
