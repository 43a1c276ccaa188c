import { useEffectEvent, useId, useLayoutEffect } from 'react'
import { listenToAll } from '#/core/EventBus'
import type { EventBusKey, EventBusKeys } from '#/core/EventBusKeys'

/** Listens to these keys of the event bus for as long as the component exists, also while another screen covers it. */
export function useEvents<Key extends EventBusKey>(
  keys: readonly Key[],
  listener: (data: EventBusKeys[Key], key: Key) => void,
): void {
  const owner = useId()
  const hear = useEffectEvent(listener)
  const joined = keys.join()
  // A layout effect listens from the moment when the driver sees the screen. On a busy phone other effects run later.
  useLayoutEffect(() => {
    const heard = joined ? (joined.split(',') as Key[]) : []
    const listeners = heard.map(key => [key, (data: EventBusKeys[Key]) => hear(data, key)])
    return listenToAll(owner, Object.fromEntries(listeners))
  }, [joined, owner])
}
