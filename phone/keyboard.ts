import { TEXT } from './hands'

/**
 * Keeps the application above the phone's keyboard. On Android the page shrinks by itself. On an iPhone the keyboard lies
 * over the page, and the browser pushes the page up until the field shows, so that other parts of the screen are out of
 * reach.
 */
export function stayAboveKeyboard(): void {
  const { visualViewport: seen } = window
  if (!seen) return
  let height = seen.height

  function fit(): void {
    const { activeElement: field, body, documentElement: page } = document
    // On an enlarged page the driver moves the visible part himself.
    if (!seen || seen.scale > 1) {
      body.style.maxHeight = ''
      return
    }
    const isTyping = field?.matches(TEXT)
    const isCovered = seen.height < page.offsetHeight - 1
    // Only while he types, because an iPhone may report the keyboard long after it has closed. The body's own margin for
    // the phone's bars may lie under the keyboard.
    body.style.maxHeight = isTyping && isCovered ? `calc(${seen.height}px + env(safe-area-inset-bottom))` : ''
    // A field in another site's frame is beyond our reach, so there the browser has to show it.
    if (!isCovered || !field?.matches('iframe')) scrollTo(0, 0)
    if (isTyping && seen.height !== height) field?.scrollIntoView({ block: 'nearest' })
    height = seen.height
  }

  // An iPhone tells of the change before the sizes are right.
  const fitSoon = () => requestAnimationFrame(fit)
  for (const type of ['resize', 'scroll']) seen.addEventListener(type, fitSoon)
  for (const type of ['focusin', 'focusout']) document.addEventListener(type, fitSoon)
}
