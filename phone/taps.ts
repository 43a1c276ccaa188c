/** What a press of the finger came down on, from the inside out, and what the browser calls that press. */
let press: { id: number; path: EventTarget[] } | undefined

/** The last click that a finger made. */
let tap: Event | undefined

const PRESSABLE = '[tabindex], button, a, input, select, textarea'

function onPointerDown(event: PointerEvent): void {
  // Below zero is the number for whatever no pointing device did.
  if (event.isPrimary && event.pointerId >= 0) press = { id: event.pointerId, path: event.composedPath() }
}

function onClick(event: MouseEvent & Partial<PointerEvent>): void {
  const begun = press
  press = undefined
  // A key, a screen reader and a script click without any finger.
  const byFinger = !!begun && (event.pointerId ?? begun.id) === begun.id
  tap = byFinger ? event : undefined
  const pressed = event.target instanceof Element && event.target.closest(PRESSABLE)
  if (!byFinger || !pressed || begun.path.includes(pressed)) return
  event.preventDefault()
  event.stopImmediatePropagation()
}

/**
 * A browser gives a tap to what lies under the finger when it is lifted. Had a request opened in between, the driver
 * would answer it unseen. On a phone a tap belongs to what the finger came down on, and so it does here.
 */
export function holdTapsToTheirStart(): void {
  window.addEventListener('pointerdown', onPointerDown, true)
  window.addEventListener('click', onClick, true)
}

/** Whether a finger made this click, and not a key, a switch, a voice or a screen reader. */
export const isTap = (click: Event): boolean => click === tap
