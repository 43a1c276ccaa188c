/**
 * Sets whether the driver can enlarge the page with two fingers, for instance to read small text. If not, an enlarged
 * page also goes back to its normal size: a map takes all touches, so the driver could not scroll to what lies off the
 * screen.
 */
export function allowPageZoom(isAllowed: boolean): void {
  const { style } = document.documentElement
  style.touchAction = isAllowed ? '' : 'pan-x pan-y'
  const viewport = document.querySelector<HTMLMetaElement>('meta[name=viewport]')
  if (isAllowed || !viewport || (window.visualViewport?.scale ?? 1) <= 1) return
  // The browser resets the zoom only when `initial-scale` changes.
  const { content } = viewport
  viewport.content = content.replace('initial-scale=1', 'initial-scale=1.01')
  viewport.content = content
}
