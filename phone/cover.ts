import { createContext, useContext, useSyncExternalStore } from 'react'

// Modals, alerts and notices usually lie above all screens. While a more urgent screen shows, such as a request, they are
// hidden and cannot be touched, but keep their content.

let isUp = false
const listeners = new Set<() => void>()

/** Call this with true while such a screen shows. An attribute on the document also tells the styles. */
export function setCovered(next: boolean): void {
  if (next === isUp) return
  isUp = next
  document.documentElement.toggleAttribute('data-covered', next)
  for (const listener of [...listeners]) listener()
}

export const isCovered = (): boolean => isUp

export function onCoverChange(listener: () => void): () => void {
  listeners.add(listener)
  return () => {
    listeners.delete(listener)
  }
}

/** Lets a screen say whether its own modals are covered. Without it, `isCovered` counts. */
export const CoverContext = createContext<boolean | undefined>(undefined)

export function useIsCovered(): boolean {
  const own = useContext(CoverContext)
  const all = useSyncExternalStore(onCoverChange, isCovered)
  return own ?? all
}
