/** Milliseconds after a touch in which another may follow. */
const REST = 2000

const fingers = new Set<number>()
let lastTouch = -REST

function onDown({ pointerId, isPrimary }: PointerEvent): void {
  // Of a finger that was lifted over a foreign frame the page has heard nothing.
  if (isPrimary) fingers.clear()
  fingers.add(pointerId)
}

function onUp({ pointerId }: PointerEvent): void {
  fingers.delete(pointerId)
  lastTouch = performance.now()
}

window.addEventListener('pointerdown', onDown, true)
window.addEventListener('pointerup', onUp, true)
window.addEventListener('pointercancel', onUp, true)

const TEXT = 'textarea, input:not([type=radio], [type=checkbox], [type=button], [type=range])'

const WAITING = '[role=dialog]:not([inert] *), dialog[open], [data-signature]'

/**
 * Whether nothing has the driver's hands: no finger on the screen, no text that he types, no modal that waits for his
 * answer, no pad for a signature.
 */
export const areHandsFree = (): boolean =>
  fingers.size === 0 &&
  performance.now() - lastTouch > REST &&
  !document.activeElement?.matches(TEXT) &&
  !document.querySelector(WAITING)
