import { useEffectEvent, useId, useLayoutEffect } from 'react'
import { listenToAll } from '#/core/EventBus'
import type { EventBusKey, EventBusKeys } from '#/core/EventBusKeys'

/** Hears these keys of the event bus for as long as the component lives, also beneath other screens. */
export function useEvents<Key extends EventBusKey>(
  keys: readonly Key[],
  listener: (data: EventBusKeys[Key], key: Key) => void,
): void {
  const owner = useId()
  const hear = useEffectEvent(listener)
  const joined = keys.join()
  // From the moment in which the driver sees it: on a busy phone other effects come later.
  useLayoutEffect(() => {
    const heard = joined ? (joined.split(',') as Key[]) : []
    const listeners = heard.map(key => [key, (data: EventBusKeys[Key]) => hear(data, key)])
    return listenToAll(owner, Object.fromEntries(listeners))
  }, [joined, owner])
}
