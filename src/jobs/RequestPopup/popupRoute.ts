import { type NavigationAction, StackActions } from '@react-navigation/native'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { RouteName } from '#/core/navigation/RouteParams'
import { openWorkOrHome } from '#/live/inHand/workScreens'
import { RequestSoundPlayer } from '#/live/notifications/RequestSoundPlayer'

/** A popup's own entry in the navigation stack. The key tells it from other popups of the same name. */
export type PopupRoute = {
  route: { key: string; name: string; params?: object }
  navigation: {
    getState(): { key: string; routes: readonly { key: string }[] }
    dispatch(action: NavigationAction): void
  }
}

/** Closes this popup and no other screen. The driver sees what it covered. If there was nothing, his work opens. */
export function closePopup({ navigation, route }: PopupRoute): void {
  const { key, routes } = navigation.getState()
  if (routes.length === 1) openWorkOrHome()
  navigation.dispatch({ ...StackActions.pop(), source: route.key, target: key })
}

/** Opens a popup again that has closed, and rings. */
export function reopenPopup({ route }: PopupRoute): void {
  RequestSoundPlayer.playSound()
  NavigationService.push(route.name as RouteName, route.params)
}
