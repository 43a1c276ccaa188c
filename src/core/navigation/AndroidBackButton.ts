import { BackHandler } from 'react-native'
import { store } from '#/core/store/store'
import { exitApp as closePage } from '#/platform/application'
import { Strings } from '#/strings/Strings'

type Handler = () => boolean
type Installed = { handler: Handler; subscription: { remove(): void } }

const installed: Installed[] = []

function release(one: Installed) {
  const place = installed.indexOf(one)
  if (place < 0) return
  installed.splice(place, 1)
  one.subscription.remove()
}

/**
 * Hands the phone's back button to a screen while it is open. The latest handler is asked first; true consumes the
 * press. Returns the function that gives the button back, made for an effect to return: a screen that closes late
 * takes nothing from its successor.
 */
export function handleAndroidBackButton(handler: Handler): () => void {
  const one = { handler, subscription: BackHandler.addEventListener('hardwareBackPress', () => handler()) }
  installed.push(one)
  return () => release(one)
}

/**
 * Does what the function returned by `handleAndroidBackButton` does, for a caller that kept only its handler.
 * Others know it by its name: keep it, but build nothing on it.
 */
export function removeAndroidBackButtonHandler(handler: Handler): void {
  const one = installed.find(({ handler: held }) => held === handler)
  if (one) release(one)
}

/**
 * Leaves the application, as a press of the back button does at its last screen. A phone would go on in the background
 * for a driver who is online. A closed page cannot: his stays, or he would miss requests and the road that he drives.
 */
export function exitApp(): void {
  if (!store.getState().session.isOnline) closePage(Strings.tap_to_reopen)
}
