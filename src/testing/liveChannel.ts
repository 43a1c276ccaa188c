import { vi } from 'vitest'

// For tests: replaces `LiveChannelService`. The real one would find no broker, and after some seconds cover the screen
// with its notice of a lost connection.

export const startMQTTService = vi.fn()
export const restartMqttService = vi.fn()
export const subscribedMQTTTopic = vi.fn()
export const increaseLocationFrequency = vi.fn()
