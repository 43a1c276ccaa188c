import { endBrokerSession } from '#/platform/brokerSession'
import { liveState } from './liveState'

/** Ends the live link, if there is one. What comes from now on is not for this phone. */
export function stopMQTTService(): void {
  liveState.bridge?.disconnect()
  endBrokerSession()
}
