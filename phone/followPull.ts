type Handlers = { onPull(distance: number): void; onRelease(distance: number): void }

/** The indicator moves only half as far as the finger. */
const RESISTANCE = 2
const FURTHEST = 96

/** Follows a finger, or the mouse with a pressed button, that pulls the content down at its top. */
export function followPull(scroller: HTMLElement, { onPull, onRelease }: Handlers): () => void {
  let start: { x: number; y: number } | undefined
  let distance = 0

  const begin = (x: number, y: number) => {
    start = { x, y }
  }
  const move = (x: number, y: number) => {
    if (!start) return
    const isSideways = distance === 0 && Math.abs(x - start.x) > Math.abs(y - start.y)
    // The pull begins only where the top of the content has been reached.
    if (scroller.scrollTop > 0 || isSideways) start = { x, y }
    const now = Math.min(Math.max(0, (y - start.y) / RESISTANCE), FURTHEST)
    if (now !== distance) onPull(now)
    distance = now
  }
  const end = () => {
    if (distance > 0) onRelease(distance)
    start = undefined
    distance = 0
  }
  const cancel = () => {
    // The indicator must disappear, but a distance as short as this refreshes nothing.
    distance = Math.min(distance, 1)
    end()
  }

  const follow = new AbortController()
  const on = <Type extends keyof HTMLElementEventMap>(
    target: EventTarget,
    type: Type,
    listener: (event: HTMLElementEventMap[Type]) => void,
  ) => target.addEventListener(type, listener as EventListener, { passive: true, signal: follow.signal })

  on(scroller, 'touchstart', ({ touches: [finger] }) => finger && begin(finger.clientX, finger.clientY))
  on(scroller, 'touchmove', ({ touches: [finger] }) => finger && move(finger.clientX, finger.clientY))
  on(scroller, 'touchend', end)
  on(scroller, 'touchcancel', cancel)
  on(scroller, 'mousedown', ({ button, clientX, clientY }) => button === 0 && begin(clientX, clientY))
  on(window, 'mousemove', ({ clientX, clientY }) => move(clientX, clientY))
  on(window, 'mouseup', end)
  return () => follow.abort()
}
