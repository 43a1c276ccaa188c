import { store } from '#/core/store/store'
import { liveState } from './liveState'

/** A lost link waits for the driver only where he sees the button that brings it back. Elsewhere it starts by itself. */
export function bringBackLink(): void {
  if (!liveState.isLost || liveState.retriesShown > 0 || !store.getState().session.isOnline) return
  liveState.isLost = false
  liveState.bridge?.connect()
}

/** For a screen with that button, while it shows. Returns the function for when it does not any more. */
export function offerRetry(): () => void {
  liveState.retriesShown++
  return () => {
    liveState.retriesShown--
    bringBackLink()
  }
}
