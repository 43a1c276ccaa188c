/** Milliseconds after a touch in which the driver probably touches the screen again. */
const REST = 2000
/**
 * The same while a text field has the focus, also after each letter. It needs a limit, because a field may keep the focus
 * after the driver has finished: the back button only closes the keyboard.
 */
const REST_IN_TEXT = 30_000

const fingers = new Set<number>()
let lastTouch = -REST

function onDown({ pointerId, isPrimary }: PointerEvent): void {
  // With the first finger, forget all earlier ones: the page is not told if a finger is lifted over a foreign frame.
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

/** Fields in which the driver types. */
export const TEXT = 'textarea, input:not([type=radio], [type=checkbox], [type=button], [type=range])'

const WAITING = '[role=dialog]:not([inert] *), dialog[open], [data-signature]'

/** Whether the driver has just touched the screen, so that something may still follow from it. */
export const isTouching = (): boolean => fingers.size > 0 || performance.now() - lastTouch < REST

/**
 * Whether the driver is doing nothing on the screen: he touches nothing, types nothing, and has neither a dialog to
 * answer nor an area for a signature before him.
 */
export function areHandsFree(): boolean {
  const rest = document.activeElement?.matches(TEXT) ? REST_IN_TEXT : REST
  return fingers.size === 0 && performance.now() - lastTouch > rest && !document.querySelector(WAITING)
}
