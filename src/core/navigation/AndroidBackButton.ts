import { BackHandler } from 'react-native'
import { store } from '#/core/store/store'
import { exitApp as closePage } from '#/platform/application'
import { device } from '#/platform/device'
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
 * Lets a screen handle the phone's back button. The latest handler is asked first; if it returns true, no other is asked.
 * Returns a function that removes this handler and no other, so it is safe to call late. An effect can return it.
 */
export function handleAndroidBackButton(handler: Handler): () => void {
  const one = { handler, subscription: BackHandler.addEventListener('hardwareBackPress', () => handler()) }
  installed.push(one)
  return () => release(one)
}

/**
 * Removes a handler, like the function that `handleAndroidBackButton` returns. Nothing here uses it. Others may know it
 * by this name, so keep it, but do not build on it.
 */
export function removeAndroidBackButtonHandler(handler: Handler): void {
  const one = installed.find(({ handler: held }) => held === handler)
  if (one) release(one)
}

/**
 * Leaves the application, as the back button does on the last screen. While the driver is online it does nothing. A
 * native application would go on working in the background, but a closed page cannot: he would miss requests, and his
 * road would not be recorded. It does nothing on an iPhone either, where a swipe from the edge is all too easily made.
 */
export function exitApp(): void {
  if (device.isAndroid && !store.getState().session.isOnline) closePage(Strings.tap_to_reopen)
}
