import type { EventBusKey, EventBusKeys } from './EventBusKeys'

type Listener = {
  /** The owner's tag, as a rule its route name. */
  _for: string
  callback: (data: never) => void
}

/** Listeners by key, each list in the order of registration. A key without listeners has no entry. */
const registry = new Map<EventBusKey, Listener[]>()

/** Carries notices between parts of the application that hold no reference to each other. */
export const EventBus = {
  /**
   * Calls the key's listeners at once, in order. A listener that throws is reported and stops neither the others
   * nor the poster: a broken screen must not swallow a request or a position.
   */
  post<Key extends EventBusKey>(key: Key, data: EventBusKeys[Key]): void {
    for (const { _for, callback } of registry.get(key) ?? []) {
      try {
        callback(data as never)
      } catch (error) {
        console.error(`The listener of "${_for}" to "${key}" failed`, error)
      }
    }
  },

  listen<Key extends EventBusKey>(
    key: Key,
    owner: string,
    callback: (data: EventBusKeys[Key]) => void,
  ): void {
    registry.set(key, [...(registry.get(key) ?? []), { _for: owner, callback }])
  },

  /** Removes the owner's earliest listener to the key; one call removes one. */
  removeEventFromKey(key: EventBusKey, owner: string): void {
    const listeners = registry.get(key) ?? []
    const removed = listeners.find(({ _for }) => _for === owner)
    const rest = listeners.filter(listener => listener !== removed)
    if (rest.length > 0) registry.set(key, rest)
    else registry.delete(key)
  },

  /** Others know it by its name: keep it, but build nothing on it. */
  removeAllEvent(): void {
    registry.clear()
    console.log('Removed All')
  },
}

/** What an owner does at each of the keys that he hears. */
export type EventListeners = { [Key in EventBusKey]?: (data: EventBusKeys[Key]) => void }

/** Has the owner hear all these keys, and returns the function that ends it. */
export function listenToAll(owner: string, listeners: EventListeners): () => void {
  const entries = Object.entries(listeners) as [EventBusKey, (data: unknown) => void][]
  for (const [key, listener] of entries) EventBus.listen(key, owner, listener)
  return () => {
    for (const [key] of entries) EventBus.removeEventFromKey(key, owner)
  }
}
