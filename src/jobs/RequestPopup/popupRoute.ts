import { type NavigationAction, StackActions } from '@react-navigation/native'
import { isRequestPopup, routesOfJob } from '#/core/navigation/jobRoutes'
import { store } from '#/core/store/store'
import { returnToWork } from '#/live/events/returnToWork'

/** A popup's own place in the stack. Its key tells it from other popups of its name. */
export type PopupRoute = {
  route: { key: string }
  navigation: {
    isFocused(): boolean
    addListener(event: 'focus', listener: () => void): () => void
    getState(): { key: string; routes: readonly { key: string; name: string }[] }
    dispatch(action: NavigationAction): void
  }
}

/** A popup that lies beneath another screen waits until the driver comes back to it. */
export function whenOnTop({ navigation }: PopupRoute, go: () => void): void {
  if (navigation.isFocused()) {
    go()
    return
  }
  const stop = navigation.addListener('focus', () => {
    stop()
    go()
  })
}

/** Closes this popup and no other screen: back to what it lay over, else to the driver's work. */
export function closePopup(popup: PopupRoute): void {
  const { navigation, route } = popup
  const { key, routes } = navigation.getState()
  const place = routes.findIndex(each => each.key === route.key)
  const end = routesOfJob(store.getState().trip.jobEnd?.type)?.end
  // A job has ended beneath the popup, and no other screen would lead to its end.
  const owesEnd =
    end && !routes.some(({ name }, at) => at !== place && (name === end || isRequestPopup(name)))
  if (place > 0 && !owesEnd) navigation.dispatch({ ...StackActions.pop(), source: route.key, target: key })
  else whenOnTop(popup, returnToWork)
}
