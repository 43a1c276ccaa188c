import { endBrokerSession } from '#/platform/brokerSession'
import { liveState } from './liveState'

/** Closes the live link. The broker no longer keeps messages for this phone. */
export function stopMQTTService(): void {
  liveState.bridge?.disconnect()
  endBrokerSession()
}
