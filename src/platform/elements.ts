import type { View } from 'react-native'

// For what react-native's properties cannot do: here a view is treated as the element that it is in the browser.

type Drawn = View | null | undefined

const elementOf = (view: Drawn) => view as unknown as HTMLElement | null | undefined

/**
 * Gives a view the role of a button. As a property, the role would make it a <button>, and a disabled <button> also
 * blocks the touchables inside it.
 */
export const markAsButton = (view: Drawn): void => elementOf(view)?.setAttribute('role', 'button')

/** An inert view and all inside it get no touches and no keys, and screen readers skip them. */
export function setInert(view: Drawn, isInert: boolean): void {
  const element = elementOf(view)
  if (element) element.inert = isInert
}

/** Scrolls a field to the middle of the screen and, if it is a text field, puts the cursor there. */
export function revealField(field: Drawn): void {
  const element = elementOf(field)
  element?.querySelector<HTMLElement>('input, textarea')?.focus({ preventScroll: true })
  element?.scrollIntoView({ block: 'center' })
}

/**
 * Gives a view the focus. The returned function gives it back to the earlier element, unless the driver has moved it
 * elsewhere.
 */
export function lendFocus(view: Drawn): () => void {
  const before = document.activeElement as HTMLElement | null
  const element = elementOf(view)
  element?.focus({ preventScroll: true })
  return () => {
    if (element?.contains(document.activeElement)) before?.focus({ preventScroll: true })
  }
}

/**
 * Use this as the `ref` of a view that slides or fades in. Without it, the browser repeats the animation each time the
 * view's screen shows again.
 */
export function movesOnce(view: Drawn): void {
  const element = elementOf(view)
  element?.addEventListener('animationend', ({ target }) => {
    if (target === element) element.style.animation = 'none'
  })
}

/**
 * Whether a field has lost the focus though the driver did not leave it: a dialog opened above it, a request hides it, or
 * the whole page lost the focus.
 */
export function isTakenAway(blur: object): boolean {
  const { target, relatedTarget } = blur as FocusEvent & { target: Element }
  const dialogOf = (element: EventTarget | null) =>
    element instanceof Element ? element.closest('[role=dialog]') : null
  const taker = dialogOf(relatedTarget)
  // The option's earlier name, which all browsers understand.
  const isSeen = document.hasFocus() && target.checkVisibility({ checkVisibilityCSS: true })
  return !isSeen || (!!taker && taker !== dialogOf(target))
}
