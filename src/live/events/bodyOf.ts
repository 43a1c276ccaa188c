import type { LiveChannelMessage } from '#/live/channel/LiveChannelMessage'

/** The event's own record. Whoever sends it may have left out anything. */
export const bodyOf = <Body extends object>({ body }: LiveChannelMessage): Partial<Body> =>
  JSON.parse(body) ?? {}
