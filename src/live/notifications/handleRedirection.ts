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
import { openInHome, openOwnJob, openOwnList } from '#/live/inHand/ownLists'
import { cancel } from '#/platform/localNotifications'
import { matterOf } from '#/platform/matters'
import type { PushMessage } from '#/platform/push'
import { areaToList } from '#/rules/foodAreas'
import { passToSupportChat } from './passToSupportChat'

/** The screen that a notification names; empty when it names none. */
export type Redirection = { route?: RouteName; params?: object }

/** A driver who is online has no screen that stays before his home bears its name. */
const PASSING = [undefined, 'Splash', 'Home']

/** While the application starts, this waits until the splash has led to a screen: what opens before would go with it. */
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

function open(route: RouteName, params?: object): Redirection {
  onceStarted(() => NavigationService.navigate(route))
  return { route, params }
}

/** A line of the chat may be about another trip than the one in hand. */
function openChat(data: NonNullable<PushMessage['data']>): Redirection {
  const line = readLine(data)
  if (!line) return open('Chat')
  keepTappedLine(line)
  const params = { tripId: line.tripId, userId: line.sender }
  onceStarted(() => NavigationService.navigate('Chat', params))
  return { route: 'Chat', params }
}

/**
 * Opens the screen that a tapped notification is about, for a driver who is online. The screen is also returned: a start
 * may begin with it.
 */
export function handleRedirection({ id, data }: PushMessage): Redirection {
  if (id) cancel(id)
  if (passToSupportChat({ data }, { isTapped: true })) return {}
  const { isOnline } = store.getState().session
  if (!data || !isOnline) return {}

  const isOwn = data.isOwn === 'Y'
  switch (data.type) {
    case 'admin':
      return open('Notifications')
    case 'wallet':
      return open('WalletList')
    case 'chat':
      return openChat(data)
    case 'own_jobs':
      onceStarted(() => openOwnJob({ type: Number(data.service), id: data.job }))
      break
    case 'Sreminder':
      onceStarted(() => openOwnList(TRIP_TYPE_NORMAL))
      return { route: 'ScheduleMain', params: { trip: { id: data.tripId } } }
    case 'RSreminder':
    case 'DLSreminder':
    case 'CRSreminder':
      onceStarted(() => openOwnList(Number(matterOf({ data })?.type)))
      break
    case 'broadcast':
      onceStarted(() => NavigationService.navigate('ScheduleMain'))
      break
    case 'parcel_broadcast':
      onceStarted(() => {
        openInHome(TRIP_TYPE_PARCEL_DELIVERY, isOwn)
        EventBus.post('OnParcelBroadcast', { isOwn })
      })
      break
    case 'delivery_broadcast':
      onceStarted(() => {
        const serviceAreadID = areaToList(data.area)
        const { ownTab = 0 } = routesOfJob(TRIP_TYPE_FOOD_DELIVERY) ?? {}
        NavigationService.navigate('FoodOrderTabs', { serviceAreadID, page: isOwn ? ownTab : 1 - ownTab })
        EventBus.post('OnDeliveryBroadcast', {})
      })
      break
  }
  return {}
}
