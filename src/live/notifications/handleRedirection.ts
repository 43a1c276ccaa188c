import {
  TRIP_TYPE_FOOD_DELIVERY,
  TRIP_TYPE_NORMAL,
  TRIP_TYPE_PARCEL_DELIVERY,
} from '#/config/codes/Constants'
import { EventBus } from '#/core/EventBus'
import { routesOfJob } from '#/core/navigation/jobRoutes'
import { followScreens, NavigationService } from '#/core/navigation/NavigationService'
import type { RouteName } from '#/core/navigation/RouteParams'
import { store } from '#/core/store/store'
import { keepTappedLine, readLine } from '#/live/events/chatLines'
import { cancel } from '#/platform/localNotifications'
import { matterOf } from '#/platform/matters'
import type { PushMessage } from '#/platform/push'
import { untilLoaded } from '#/platform/untilLoaded'
import { areaToList } from '#/rules/foodAreas'
import { passToSupportChat } from './passToSupportChat'

/** The screen that a tapped notification leads to. Empty if there is none to start with. */
export type Redirection = { route?: RouteName; params?: object }

/** The screens that show only for a moment while the application starts for a driver who is online. */
const PASSING = [undefined, 'Splash', 'Home']

/** Waits until the splash has opened the first real screen. A screen that opened before that would be closed with it. */
function onceStarted(act: () => void): void {
  function look(): void {
    const { isOnline } = store.getState().session
    if (isOnline && PASSING.includes(NavigationService.getScreen()?.name)) return
    stopLooking()
    if (isOnline) act()
  }
  const stopLooking = followScreens(look)
  look()
}

type OwnLists = typeof import('#/live/inHand/ownLists')

/** Opens jobs or lists of the driver's own. Their code is loaded on demand, because only a driver at work needs it. */
const openOwn = (open: (lists: OwnLists) => void) =>
  onceStarted(() => untilLoaded(() => import('#/live/inHand/ownLists')).then(open))

/** Opens the chat of the trip that the notification is about. That need not be the running one. */
function openChat(data: NonNullable<PushMessage['data']>): Redirection {
  const line = readLine(data)
  if (!line) {
    onceStarted(() => NavigationService.navigate('Chat'))
    return { route: 'Chat' }
  }
  keepTappedLine(line)
  const params = { tripId: line.tripId, userId: line.sender }
  onceStarted(() => NavigationService.navigate('Chat', params))
  return { route: 'Chat', params }
}

/**
 * Opens the screen that a tapped notification is about, if the driver is online. The screen is also returned, so that the
 * application can start with it.
 */
export function handleRedirection({ id, data }: PushMessage): Redirection {
  if (id) cancel(id)
  if (passToSupportChat({ data }, { isTapped: true })) return {}
  const { isOnline } = store.getState().session
  if (!data || !isOnline) return {}

  const isOwn = data.isOwn === 'Y'
  switch (data.type) {
    case 'admin':
      // Without a screen the application only starts now, with this one.
      if (NavigationService.getScreen()) onceStarted(() => NavigationService.reopen('Notifications'))
      return { route: 'Notifications' }
    case 'wallet':
      // The wallet leads back to the screen beneath it, so it never is the first one.
      onceStarted(() => NavigationService.navigate('WalletList'))
      break
    case 'chat':
      return openChat(data)
    case 'own_jobs':
      openOwn(({ openOwnJob }) => openOwnJob({ type: Number(data.service), id: data.job }))
      break
    case 'Sreminder':
      openOwn(({ openOwnList }) => openOwnList(TRIP_TYPE_NORMAL))
      return { route: 'ScheduleMain', params: { trip: { id: data.tripId } } }
    case 'RSreminder':
    case 'DLSreminder':
    case 'CRSreminder':
      openOwn(({ openOwnList }) => openOwnList(Number(matterOf({ data })?.type)))
      break
    case 'broadcast':
      onceStarted(() => NavigationService.reopen('ScheduleMain'))
      break
    case 'parcel_broadcast':
      openOwn(({ openInHome }) => {
        openInHome(TRIP_TYPE_PARCEL_DELIVERY, isOwn)
        EventBus.post('OnParcelBroadcast', { isOwn })
      })
      break
    case 'delivery_broadcast':
      onceStarted(() => {
        const serviceAreadID = areaToList(data.area)
        const { ownTab = 0 } = routesOfJob(TRIP_TYPE_FOOD_DELIVERY) ?? {}
        NavigationService.reopen('FoodOrderTabs', { serviceAreadID, page: isOwn ? ownTab : 1 - ownTab })
        EventBus.post('OnDeliveryBroadcast', {})
      })
      break
  }
  return {}
}
