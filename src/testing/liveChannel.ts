import { vi } from 'vitest'

// For tests: takes the place of `LiveChannelService`, whose link would find no broker, and lay its notice of a lost
// connection over the screen after some seconds.

export const startMQTTService = vi.fn()
export const restartMqttService = vi.fn()
export const subscribedMQTTTopic = vi.fn()
export const increaseLocationFrequency = vi.fn()
