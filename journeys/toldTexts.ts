export type Notes = { told: string[] }

/**
 * Runs in the page: notes all that it tells the driver in short messages and notices. These go or fold away by themselves,
 * and a busy machine may look too late.
 */
export function noteTold(): void {
  const told: string[] = []
  Object.assign(window, { told })
  const known = new WeakMap<Element, string>()
  new MutationObserver(() => {
    for (const each of document.querySelectorAll('[role=alert], .notice')) {
      const text = each.textContent ?? ''
      // A notice may be folded away, but a message must be drawn.
      const isDrawn = each.matches('.notice') || each.getClientRects().length > 0
      if (!isDrawn || known.get(each) === text) continue
      known.set(each, text)
      told.push(text)
    }
  }).observe(document, { childList: true, characterData: true, subtree: true })
}
