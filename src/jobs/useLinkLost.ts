import { useState } from 'react'
import { restartMqttService } from '#/live/channel/LiveChannelService'
import { useEvents } from './useEvents'

/** For a screen that tells of a lost live link and lets the driver reconnect. Without `isTold` it does neither. */
export function useLinkLost(isTold = true) {
  const [isLost, setIsLost] = useState(false)
  useEvents(isTold ? ['disconnectOnDelay', 'MqttConnect'] : [], (_data, key) =>
    setIsLost(key === 'disconnectOnDelay'),
  )

  function onRetry(): void {
    setIsLost(false)
    restartMqttService()
  }
  return { isLost, onRetry }
}
