/** Layout units. No phone is wider when it is held upright. A window that is less high is no desktop's, either. */
const WIDEST_PHONE = 500

/** The whole screen on a phone, as if that were upright; a phone-sized column in a wide window. */
export function screenArea(): { width: number; height: number } {
  const { clientWidth } = document.body
  // How high a phone's window is says only what shares the screen just now: the navigation, a keyboard, the browser's bars.
  const isPhone = Math.min(screen.width, screen.height) <= WIDEST_PHONE
  const { width, height } = isPhone ? screen : { width: clientWidth, height: innerHeight }
  const isTurned = height <= WIDEST_PHONE && width > height
  const [short, long] = isTurned ? [height, width] : [width, height]
  // An enlarged page is narrower than the screen.
  return { width: Math.min(short, clientWidth), height: long }
}
