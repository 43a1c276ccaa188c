import { useEffect, useEffectEvent, useId } from 'react'
import { EventBus } from '#/core/EventBus'

/** Hears these keys of the event bus for as long as the component lives, also beneath other screens. */
export function useEvents<Data>(keys: readonly string[], listener: (data: Data, key: string) => void): void {
  const owner = useId()
  const hear = useEffectEvent(listener)
  const joined = keys.join()
  useEffect(() => {
    const heard = joined ? joined.split(',') : []
    for (const key of heard) EventBus.listen<Data>(key, owner, data => hear(data, key))
    return () => {
      for (const key of heard) EventBus.removeEventFromKey(key, owner)
    }
  }, [joined, owner])
}
