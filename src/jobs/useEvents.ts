import { useEffect, useEffectEvent, useId } from 'react'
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
  useEffect(() => {
    const heard = joined ? (joined.split(',') as Key[]) : []
    const listeners = heard.map(key => [key, (data: EventBusKeys[Key]) => hear(data, key)])
    return listenToAll(owner, Object.fromEntries(listeners))
  }, [joined, owner])
}
