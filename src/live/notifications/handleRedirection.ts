import { type Id, isId, isSameId } from '#/base/ids'
import { TRIP_TYPE_PARCEL_DELIVERY } from '#/config/codes/Constants'
import { EventBus } from '#/core/EventBus'
import { followScreens, NavigationService } from '#/core/navigation/NavigationService'
import type { RouteName } from '#/core/navigation/RouteParams'
import { store } from '#/core/store/store'
import { cancel } from '#/platform/localNotifications'
import type { PushMessage } from '#/platform/push'
import { passToSupportChat } from './passToSupportChat'

/** The screen that a notification names; empty when it names none. */
export type Redirection = { route?: RouteName; params?: object }

function open(route: RouteName, params?: object): Redirection {
  NavigationService.navigate(route)
  return { route, params }
}

/** The trip and the rider of a line of the chat: it may be about another trip than the one in hand. */
function chatOf(line = ''): { tripId: Id; userId: Id } | undefined {
  try {
    const { trip_id, driver_id: sender } = JSON.parse(line)
    const areIds = [trip_id, sender].every(id => id && isId(id))
    const isKnown = areIds && !isSameId(sender, store.getState().session.user?.id)
    return isKnown ? { tripId: trip_id, userId: sender } : undefined
  } catch {
    return undefined
  }
}

function openChat(line: string | undefined): Redirection {
  const params = chatOf(line)
  if (!params) return open('Chat')
  NavigationService.navigate('Chat', params)
  return { route: 'Chat', params }
}

/**
 * Opens the screen that a tapped notification is about, for a driver who is online. Before the first screen shows
 * nothing can be opened, so the screen is also returned.
 */
export function handleRedirection({ id, data }: PushMessage): Redirection {
  if (id) cancel(id)
  if (passToSupportChat({ data }, { isTapped: true })) return {}
  const { isOnline, serviceAreadID } = store.getState().session
  if (!data || !isOnline) return {}

  switch (data.type) {
    case 'admin':
      return open('Notifications')
    case 'chat':
      return openChat(data.data)
    case 'Sreminder':
      return open('ScheduleMain', { trip: { id: data.tripId } })
    case 'broadcast':
      NavigationService.navigate('ScheduleMain')
      break
    case 'parcel_broadcast':
      NavigationService.navigate('MainHome', { service_type: TRIP_TYPE_PARCEL_DELIVERY })
      break
    case 'delivery_broadcast':
      NavigationService.navigate('FoodOrderTabs', { serviceAreadID })
      EventBus.post('OnDeliveryBroadcast', {})
      break
  }
  return {}
}

/** Until his home bears its name, a driver who is online has no screen that stays. */
const isStarting = () =>
  store.getState().session.isOnline &&
  [undefined, 'Splash', 'Home'].includes(NavigationService.getScreen()?.name)

/** Follows a tap, at a start once the splash has led to a screen: what is opened before would go with it. */
export function followTap(notification: PushMessage): void {
  if (!isStarting()) {
    handleRedirection(notification)
    return
  }
  const stopWaiting = followScreens(() => {
    if (isStarting()) return
    stopWaiting()
    handleRedirection(notification)
  })
}
