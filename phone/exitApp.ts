const listeners = new Set<() => void>()
let hasExited = false

export const isRunning = () => !hasExited

/**
 * Calls back when the driver leaves the application, to end timers, connections and the like. Returns a function that
 * unsubscribes.
 */
export function onExit(listener: () => void): () => void {
  listeners.add(listener)
  return () => {
    listeners.delete(listener)
  }
}

/** The page that stays after the application was left. A press on it opens the application again. */
function closedPage(invitation: string): HTMLElement {
  const page = document.createElement('button')
  page.type = 'button'
  page.textContent = `${document.title}\n${invitation}`
  page.style.cssText =
    'all: unset; box-sizing: border-box; width: 100%; height: 100%; text-align: center; white-space: pre-line; line-height: 2; color: #767676'
  page.onclick = () => location.reload()
  return page
}

/**
 * Leaves the application. A page cannot close itself, so all that runs is ended, and a page with an invitation to open
 * the application again stays.
 */
export function exitApp(invitation = ''): void {
  if (hasExited) return
  hasExited = true
  for (const listener of [...listeners].reverse()) {
    try {
      listener()
    } catch (error) {
      console.error('Something did not end at the exit', error)
    }
  }
  document.body.replaceChildren(closedPage(invitation))
}
