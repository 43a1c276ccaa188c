/**
 * What a screen shows, for work that goes on between two drawings: it reads what was written last, not what was drawn.
 * The screen follows it with `useSyncExternalStore`.
 */
export function createScreenState<State extends object>(first: State) {
  let state = first
  const listeners = new Set<() => void>()
  return {
    read: () => state,

    write(change: Partial<State>): void {
      state = { ...state, ...change }
      for (const listener of listeners) listener()
    },

    subscribe(listener: () => void): () => void {
      listeners.add(listener)
      return () => {
        listeners.delete(listener)
      }
    },
  }
}
