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
 * Whether he may be filling in a form on a foreign page, as for his card. Nobody but that page can read it. Some services
 * also keep small invisible frames in the page.
 */
const isForeignPageOpen = () =>
  [...document.querySelectorAll('iframe')].some(
    frame => frame.clientHeight > 1 && frame.checkVisibility({ checkVisibilityCSS: true }),
  )

/**
 * Whether the camera or the gallery is open, a photo is on its way to the server, or a text that the driver has typed
 * still stands in its field, on the open screen or on one beneath it. `isKept` tells of a text that it outlives the page.
 */
export const hasUnsaved = (isKept = (_text: string) => false): boolean =>
  pieces.size > 0 ||
  isForeignPageOpen() ||
  [...document.querySelectorAll<HTMLInputElement>(TEXT_FIELDS)].some(
    field => typedIn.has(field) && field.value !== '' && !isKept(field.value),
  )
