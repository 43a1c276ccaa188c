/**
 * The state of a screen, for code that runs between two renderings and must always read the latest values. The screen
 * itself reads it with `useSyncExternalStore`.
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
