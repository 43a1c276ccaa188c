/**
 * Says whether two fingers may enlarge the page, for who reads badly. Where they may not, it also returns to its size: a
 * map keeps all touches for itself, and the driver might not find back to what lies off the screen.
 */
export function allowPageZoom(isAllowed: boolean): void {
  const { style } = document.documentElement
  style.touchAction = isAllowed ? '' : 'pan-x pan-y'
  const viewport = document.querySelector<HTMLMetaElement>('meta[name=viewport]')
  if (isAllowed || !viewport || (window.visualViewport?.scale ?? 1) <= 1) return
  // Only a new scale to begin with changes the present one.
  const { content } = viewport
  viewport.content = content.replace('initial-scale=1', 'initial-scale=1.01')
  viewport.content = content
}
