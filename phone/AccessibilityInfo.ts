import { AccessibilityInfo as Base } from 'react-native-web'

/** Milliseconds for which a text stays in the page. Screen readers notice it at once. */
const KEPT_FOR = 1000

let region: HTMLElement | undefined

function createRegion(): HTMLElement {
  const host = document.createElement('div')
  host.style.cssText = 'position:fixed;width:1px;height:1px;overflow:hidden;clip-path:inset(50%)'
  const lines = document.createElement('div')
  lines.ariaLive = 'assertive'
  // In a closed shadow root, so that a search for a text in the page, as in tests, finds only what can be seen.
  host.attachShadow({ mode: 'closed' }).append(lines)
  document.body.append(host)
  return lines
}

/**
 * Has the screen reader say a text. Each text gets its own line, so that a second one that follows at once does not
 * replace the first.
 */
function announceForAccessibility(text: string): void {
  region ??= createRegion()
  const line = document.createElement('p')
  line.textContent = text
  region.append(line)
  setTimeout(() => line.remove(), KEPT_FOR)
}

export const AccessibilityInfo = { ...Base, announceForAccessibility }
