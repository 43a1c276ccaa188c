import { driversLanguage, speak } from '#/core/language'
import { routesOfJob } from '#/core/navigation/jobRoutes'
import type { RouteName } from '#/core/navigation/RouteParams'
import { store } from '#/core/store/store'
import { keptRequests } from '#/live/inHand/keptRequests'
import { handleRedirection } from '#/live/notifications/handleRedirection'
import { onExit } from '#/platform/application'
import type { PushMessage } from '#/platform/push'
import { whenReachable } from '#/platform/reachability'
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

/** A start may lead past the homes, which set the dates' language, straight to a request or a job's end. */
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

/** Milliseconds that a start waits for the driver's words. Late ones are spoken when all screens are next drawn anew. */
const LONGEST_WAIT = 3000

export async function speakDriversLanguage(): Promise<void> {
  Strings.setContent(StringTableSelector)
  await Promise.race([
    Promise.all([fetchWords(), prepareDates()]),
    new Promise(resolve => setTimeout(resolve, LONGEST_WAIT)),
  ])
  speak()
}

/** The live link and all that hangs on it. Only a driver who is online needs them at the start. */
export const loadWork = () => untilLoaded(() => import('./resumeWork'))

/** A request or a tapped notification skips the splash, and still needs the driver's language and the live link. */
export async function prepareFirstRoute({ name }: FirstRoute): Promise<void> {
  const { is_logged_in, isOnline } = store.getState().session
  const work = is_logged_in && isOnline ? loadWork() : undefined
  if (name === 'Splash') return
  await Promise.all([work?.then(({ startMQTTService }) => startMQTTService()), speakDriversLanguage()])
}
