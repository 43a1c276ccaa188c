import { type NavigationAction, StackActions } from '@react-navigation/native'
import { returnToWork } from '#/live/events/returnToWork'

/** A popup's own place in the stack. Its key tells it from other popups of its name. */
export type PopupRoute = {
  route: { key: string }
  navigation: {
    getState(): { key: string; routes: readonly { key: string }[] }
    dispatch(action: NavigationAction): void
  }
}

/** Closes this popup and no other screen: back to what it lay over, else to the driver's work. */
export function closePopup({ navigation, route }: PopupRoute): void {
  const { key, routes } = navigation.getState()
  if (routes.length === 1) returnToWork()
  navigation.dispatch({ ...StackActions.pop(), source: route.key, target: key })
}
