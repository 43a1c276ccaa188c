import type { EventBusKey, EventBusKeys } from './EventBusKeys'

type Listener = {
  /** The owner's name, usually that of its route. */
  _for: string
  callback: (data: never) => void
}

/** Listeners by key, each list in the order of registration. A key without listeners has no entry. */
const registry = new Map<EventBusKey, Listener[]>()

/** Carries messages between parts of the application that do not know each other. */
export const EventBus = {
  /**
   * Calls the key's listeners at once, in the order in which they were added. If one throws, that is reported, and the
   * others are still called: a broken screen must not keep a request or a position from them.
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

  /** Removes the earliest listener that the owner has for this key, and only that one. */
  removeEventFromKey(key: EventBusKey, owner: string): void {
    const listeners = registry.get(key) ?? []
    const removed = listeners.find(({ _for }) => _for === owner)
    const rest = listeners.filter(listener => listener !== removed)
    if (rest.length > 0) registry.set(key, rest)
    else registry.delete(key)
  },

  /** Nothing here uses it. Others may know it by this name, so keep it, but do not build on it. */
  removeAllEvent(): void {
    registry.clear()
    console.log('Removed All')
  },
}

/** One owner's listeners, by their keys. */
export type EventListeners = { [Key in EventBusKey]?: (data: EventBusKeys[Key]) => void }

/** Adds all these listeners for the owner. Returns a function that removes them. */
export function listenToAll(owner: string, listeners: EventListeners): () => void {
  const entries = Object.entries(listeners) as [EventBusKey, (data: unknown) => void][]
  for (const [key, listener] of entries) EventBus.listen(key, owner, listener)
  return () => {
    for (const [key] of entries) EventBus.removeEventFromKey(key, owner)
  }
}
