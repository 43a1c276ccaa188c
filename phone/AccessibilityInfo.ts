import { AccessibilityInfo as Base } from 'react-native-web'

/** Milliseconds. A screen reader takes up what is new at once. */
const KEPT_FOR = 1000

let region: HTMLElement | undefined

function createRegion(): HTMLElement {
  const host = document.createElement('div')
  host.style.cssText = 'position:fixed;width:1px;height:1px;overflow:hidden;clip-path:inset(50%)'
  const lines = document.createElement('div')
  lines.ariaLive = 'assertive'
  // Closed, so that whoever looks for a text on the page finds only what is drawn.
  host.attachShadow({ mode: 'closed' }).append(lines)
  document.body.append(host)
  return lines
}

/** Each line stands by itself: one that comes at once after another does not take its place. */
function announceForAccessibility(text: string): void {
  region ??= createRegion()
  const line = document.createElement('p')
  line.textContent = text
  region.append(line)
  setTimeout(() => line.remove(), KEPT_FOR)
}

export const AccessibilityInfo = { ...Base, announceForAccessibility }
