/** Layout units. An upright phone is never wider than this, and a desktop window is hardly ever less high. */
const WIDEST_PHONE = 500

/**
 * The size of the area in which the application is drawn. On a phone that is the whole screen, measured as if it were
 * upright; in a wide window it is a column as wide as a phone.
 */
export function screenArea(): { width: number; height: number } {
  const { clientWidth } = document.body
  // On a phone, take the screen's height. The window's height changes whenever a keyboard or the browser's bars appear.
  const isPhone = Math.min(screen.width, screen.height) <= WIDEST_PHONE
  const { width, height } = isPhone ? screen : { width: clientWidth, height: innerHeight }
  const isTurned = height <= WIDEST_PHONE && width > height
  const [short, long] = isTurned ? [height, width] : [width, height]
  // If the driver has chosen a larger page zoom, the page has fewer layout units than the screen.
  return { width: Math.min(short, clientWidth), height: long }
}
