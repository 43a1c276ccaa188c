const listeners = new Set<() => void>()
let hasExited = false

export const isRunning = () => !hasExited

/** Calls back when the driver leaves the application: what would go on by itself ends here. Returns the release. */
export function onExit(listener: () => void): () => void {
  listeners.add(listener)
  return () => {
    listeners.delete(listener)
  }
}

/** A press opens the application again. */
function closedPage(): HTMLElement {
  const page = document.createElement('button')
  page.type = 'button'
  page.textContent = document.title
  page.style.cssText =
    'all: unset; box-sizing: border-box; width: 100%; height: 100dvh; text-align: center; color: #767676; font-family: system-ui, sans-serif'
  page.onclick = () => location.reload()
  return page
}

/** A page cannot close itself: everything that runs is ended, and an empty page stays. */
export function exitApp(): void {
  if (hasExited) return
  hasExited = true
  for (const listener of [...listeners].reverse()) {
    try {
      listener()
    } catch (error) {
      console.error('Something did not end at the exit', error)
    }
  }
  document.body.replaceChildren(closedPage())
}
