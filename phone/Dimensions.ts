/*
 * Reports the size of the application's area on request, to listeners and to components. All of
 * them share `size`, which `measure` replaces only when a number has changed. That identity tells
 * `onResize` whether there is news, and keeps `useSyncExternalStore` from rendering without end.
 */
import { useSyncExternalStore } from 'react'
import type { Dimensions as PhoneDimensions, ScaledSize } from 'react-native'

type Listener = Parameters<PhoneDimensions['addEventListener']>[1]

const listeners = new Set<Listener>()
let observer: ResizeObserver | undefined
let size: ScaledSize = { width: 0, height: 0, scale: 1, fontScale: 1 }

/** Measures the page's body, which is the application's area: the window on a phone, and a column in a wide window. */
function measure(): ScaledSize {
  const { clientWidth: width, clientHeight } = document.body
  // A body of 2000 pixels in a window of 800 counts as 800.
  const height = Math.min(clientHeight, window.innerHeight)
  const scale = window.devicePixelRatio
  const isSame = width === size.width && height === size.height && scale === size.scale
  if (!isSame) size = { width, height, scale, fontScale: 1 }
  return size
}

function onResize(): void {
  const before = size
  const now = measure()
  if (now === before) return
  for (const listener of [...listeners]) listener({ window: now, screen: now })
}

function subscribe(listener: Listener): () => void {
  // The first subscriber starts the observation, which then stays for all later ones.
  if (!observer) {
    observer = new ResizeObserver(onResize)
    observer.observe(document.body)
    window.addEventListener('resize', onResize)
  }
  listeners.add(listener)
  return () => {
    listeners.delete(listener)
  }
}

export const Dimensions = {
  get: (_area: 'window' | 'screen'): ScaledSize => measure(),
  addEventListener: (_type: 'change', listener: Listener) => ({ remove: subscribe(listener) }),
}

export const useWindowDimensions = (): ScaledSize => useSyncExternalStore(subscribe, measure)
