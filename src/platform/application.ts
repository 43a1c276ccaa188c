import { keepNote } from './siteNotes'

// `exitApp` leaves the application; `onExit` registers a function that then stops timers, links and the like.
export { exitApp, holdBackButton, ignoreSwipesWhile, layOut, onExit, useDirection } from 'phone-views'
export { restartApp } from './restartApp'

/**
 * Calls back when the page ends, also when the browser ends it and `onExit` is not called. Returns a function that
 * unsubscribes.
 */
export function onLeave(listener: () => void): () => void {
  window.addEventListener('pagehide', listener)
  return () => window.removeEventListener('pagehide', listener)
}

/**
 * Tells screen readers and the page for returning payers (`returned.html`) which language to speak. The platform calls
 * Amharic "amh", the web standard "am".
 */
export function declareLanguage(keyword: string): void {
  const language = keyword === 'amh' ? 'am' : keyword
  document.documentElement.lang = language
  keepNote('language', language)
}
