import { liveState } from './liveState'

/** Ends the live link, if there is one. */
export function stopMQTTService(): void {
  liveState.bridge?.disconnect()
}
