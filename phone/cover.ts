import { createContext, useContext, useSyncExternalStore } from 'react'

// Modals, alerts and notices lie above all screens. They wait, whole and out of reach, while a screen that is more
// urgent than they are has the driver.

let isUp = false
const listeners = new Set<() => void>()

/** True while such a screen shows; the page says so to its styles, too. */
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

/** What a modal is drawn in may know better whether it is covered: a screen, for its own. */
export const CoverContext = createContext<boolean | undefined>(undefined)

export function useIsCovered(): boolean {
  const own = useContext(CoverContext)
  const all = useSyncExternalStore(onCoverChange, isCovered)
  return own ?? all
}
