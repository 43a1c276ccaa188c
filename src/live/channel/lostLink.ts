import { AppState } from 'react-native'
import { store } from '#/core/store/store'
import { onExit } from '#/platform/application'
import { liveState } from './liveState'

/** A screen that offers the button may lie behind another application. */
const seesRetry = () => liveState.retriesShown > 0 && AppState.currentState !== 'background'

/** A lost link waits for the driver only where he sees the button that brings it back. Elsewhere it starts by itself. */
export function bringBackLink(): void {
  if (!liveState.isLost || seesRetry() || !store.getState().session.isOnline) return
  liveState.isLost = false
  liveState.bridge?.connect()
}

const looks = AppState.addEventListener('change', bringBackLink)
onExit(() => looks.remove())

/** For a screen with that button, while it shows. Returns the function for when it does not any more. */
export function offerRetry(): () => void {
  liveState.retriesShown++
  return () => {
    liveState.retriesShown--
    bringBackLink()
  }
}
