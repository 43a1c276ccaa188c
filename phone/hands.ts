/** Milliseconds after a touch in which another may follow. */
const REST = 2000
/** The same for a text, after a letter too. A field may keep the focus for good: the back key closes only its keyboard. */
const REST_IN_TEXT = 30_000

const fingers = new Set<number>()
let lastTouch = -REST

function onDown({ pointerId, isPrimary }: PointerEvent): void {
  // Of a finger that was lifted over a foreign frame the page has heard nothing.
  if (isPrimary) fingers.clear()
  fingers.add(pointerId)
}

function noteTouch(): void {
  lastTouch = performance.now()
}

function onUp({ pointerId }: PointerEvent): void {
  fingers.delete(pointerId)
  noteTouch()
}

window.addEventListener('pointerdown', onDown, true)
window.addEventListener('pointerup', onUp, true)
window.addEventListener('pointercancel', onUp, true)
window.addEventListener('input', noteTouch, true)

const TEXT = 'textarea, input:not([type=radio], [type=checkbox], [type=button], [type=range])'

const WAITING = '[role=dialog]:not([inert] *), dialog[open], [data-signature]'

/**
 * Whether nothing has the driver's hands: no finger on the screen, no text that he types, no modal that waits for his
 * answer, no pad for a signature.
 */
export function areHandsFree(): boolean {
  const rest = document.activeElement?.matches(TEXT) ? REST_IN_TEXT : REST
  return fingers.size === 0 && performance.now() - lastTouch > rest && !document.querySelector(WAITING)
}
