import { type ComponentType, lazy } from 'react'
import { untilLoaded } from '#/platform/untilLoaded'

/**
 * Makes a view whose script is loaded only when it first shows. Without a connection it waits for one, because a failed
 * load would bring the whole application down.
 */
export const lateView = <Props>(load: () => Promise<ComponentType<Props>>) =>
  lazy(async () => ({ default: await untilLoaded(load) }))
