/** Layout units. A window that is less high is no desktop's: it is a phone that lies on its side. */
const WIDEST_PHONE = 500

/** The window on a phone, as if that were upright; a phone-sized column in a wide window. */
export function screenArea(): { width: number; height: number } {
  const isTurned = innerHeight <= WIDEST_PHONE && innerWidth > innerHeight
  return isTurned
    ? { width: innerHeight, height: innerWidth }
    : { width: document.body.clientWidth, height: innerHeight }
}
