import type { LiveChannelMessage } from './LiveChannelMessage'

/** Turns an event from the driver's inbox into what he sees and hears. Nothing does before jobs can be taken. */
export function dispatchLiveEvent(_message: LiveChannelMessage): void {}
