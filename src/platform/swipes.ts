import type { View } from 'react-native'
import { endPresses } from './taps'

/**
 * A finger that begins so near to the left or right edge of the screen belongs to the phone, which goes back. So nothing
 * may be swiped or drawn there. In layout units.
 */
export const PHONES_EDGE = 40

/**
 * A finger's movement to the side: where it began and how far it has come. In layout units, measured in the reading
 * direction.
 */
export type Sideways = { from: number; by: number }

/** Whether an element between the touched one and the view scrolls sideways itself. */
function isScrolled(from: EventTarget | null, within: Element): boolean {
  for (let at = from as Element | null; at && at !== within; at = at.parentElement)
    if (at.scrollWidth > at.clientWidth && getComputedStyle(at).overflowX === 'auto') return true
  return false
}

/**
 * Follows fingers that move sideways over a view. Once a finger has come far enough, `act` is called at each further
 * movement. The browser must not take the movement for a scroll, or all other code that follows the finger would lose
 * it. Returns a function that stops it.
 */
export function followSideways(
  view: View | null,
  isEnough: (move: Sideways) => boolean,
  act: () => void,
): () => void {
  const element = view as unknown as HTMLElement
  const listening = new AbortController()
  let start: Touch | undefined
  let isSideways: boolean | undefined

  function begin({ touches }: TouchEvent): void {
    start = touches.length === 1 ? touches[0] : undefined
    isSideways = undefined
  }
  function move(event: TouchEvent): void {
    const finger = event.touches[0]
    // On an enlarged page the finger only moves the visible part.
    if (!start || !finger || (window.visualViewport?.scale ?? 1) > 1) return
    const by = finger.clientX - start.clientX
    isSideways ??=
      Math.abs(by) > Math.abs(finger.clientY - start.clientY) && !isScrolled(event.target, element)
    if (!isSideways) return
    if (event.cancelable) event.preventDefault()
    const { left, right } = element.getBoundingClientRect()
    const isRightToLeft = document.documentElement.dir === 'rtl'
    const from = isRightToLeft ? right - start.clientX : start.clientX - left
    if (!isEnough({ from, by: isRightToLeft ? -by : by })) return
    endPresses()
    act()
  }
  element.addEventListener('touchstart', begin, { passive: true, signal: listening.signal })
  element.addEventListener('touchmove', move, { passive: false, signal: listening.signal })
  return () => listening.abort()
}
