import type { View } from 'react-native'

// What is done to a view itself, and not by its properties: to the browser it is an element.

type Drawn = View | null | undefined

const elementOf = (view: Drawn) => view as unknown as HTMLElement | null | undefined

/** With the role as a property it would be drawn as a <button>, which mutes the touchables inside while disabled. */
export const markAsButton = (view: Drawn): void => elementOf(view)?.setAttribute('role', 'button')

/** Neither a touch nor a key nor a screen reader finds what is in it. */
export function setInert(view: Drawn, isInert: boolean): void {
  const element = elementOf(view)
  if (element) element.inert = isInert
}

/** Brings a field to the middle of the screen and, if it is typed into, gives it the keyboard. */
export function revealField(field: Drawn): void {
  const element = elementOf(field)
  element?.querySelector<HTMLElement>('input, textarea')?.focus({ preventScroll: true })
  element?.scrollIntoView({ block: 'center' })
}

/** Keeps a view on the part of the screen that the keyboard leaves, until the returned function is called. */
export function keepInView(view: Drawn): () => void {
  const scroll = () => elementOf(view)?.scrollIntoView({ block: 'nearest' })
  window.visualViewport?.addEventListener('resize', scroll)
  return () => window.visualViewport?.removeEventListener('resize', scroll)
}

/** Gives a view the focus. The returned function gives it back, unless the driver has taken it elsewhere. */
export function lendFocus(view: Drawn): () => void {
  const before = document.activeElement as HTMLElement | null
  const element = elementOf(view)
  element?.focus({ preventScroll: true })
  return () => {
    if (element?.contains(document.activeElement)) before?.focus({ preventScroll: true })
  }
}

/** The `ref` of a view that moves in once. Without it, it would do so each time that its screen is uncovered. */
export function movesOnce(view: Drawn): void {
  const element = elementOf(view)
  element?.addEventListener('animationend', ({ target }) => {
    if (target === element) element.style.animation = 'none'
  })
}

/**
 * Whether a field has lost the focus without the driver's doing: to a dialog that opened above it, to a request that hides
 * it, or with the whole page.
 */
export function isTakenAway(blur: object): boolean {
  const { target, relatedTarget } = blur as FocusEvent & { target: Element }
  const dialogOf = (element: EventTarget | null) =>
    element instanceof Element ? element.closest('[role=dialog]') : null
  const taker = dialogOf(relatedTarget)
  const isSeen = document.hasFocus() && target.checkVisibility({ visibilityProperty: true })
  return !isSeen || (!!taker && taker !== dialogOf(target))
}
