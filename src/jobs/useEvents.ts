import { useEffect, useEffectEvent, useId } from 'react'
import { listenToAll } from '#/core/EventBus'
import type { EventBusKey } from '#/core/EventBusKeys'

/** Hears these keys of the event bus for as long as the component lives, also beneath other screens. */
export function useEvents<Data, Key extends EventBusKey>(
  keys: readonly Key[],
  listener: (data: Data, key: Key) => void,
): void {
  const owner = useId()
  const hear = useEffectEvent(listener)
  const joined = keys.join()
  useEffect(() => {
    const heard = joined ? (joined.split(',') as Key[]) : []
    return listenToAll(owner, Object.fromEntries(heard.map(key => [key, (data: Data) => hear(data, key)])))
  }, [joined, owner])
}
