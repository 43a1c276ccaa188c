// What the driver has typed, photographed or had signed, and would miss if the page ended now. Ask here before the page
// loads itself anew.

const pieces = new Set<symbol>()

/**
 * Notes that from now on something of the driver's is unsaved. Returns the function to call once it is saved or given up,
 * so an effect can end with it.
 */
export function noteUnsaved(): () => void {
  const piece = Symbol('unsaved')
  pieces.add(piece)
  return () => void pieces.delete(piece)
}

const typedIn = new WeakSet<EventTarget>()
document.addEventListener('input', ({ target }) => target && typedIn.add(target), true)

const TEXT_FIELDS = 'textarea, input:not([type=checkbox], [type=radio])'

/**
 * Whether the camera or the gallery is open, a photo has not reached the server yet, or a text that the driver has typed
 * still stands in its field, on the open screen or on one beneath it.
 */
export const hasUnsaved = (): boolean =>
  pieces.size > 0 ||
  [...document.querySelectorAll<HTMLInputElement>(TEXT_FIELDS)].some(
    field => typedIn.has(field) && field.value !== '',
  )
