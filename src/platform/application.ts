/** Leaves the application; `onExit` hears of it and ends what would go on by itself. */
/** The direction of writing in which the application is laid out. */
export { exitApp, holdBackButton, layOut, onExit, useDirection } from 'phone-views'
export { restartApp } from './restartApp'

/** Calls back as the page ends, which it may do without `onExit`. Returns the release. */
export function onLeave(listener: () => void): () => void {
  window.addEventListener('pagehide', listener)
  return () => window.removeEventListener('pagehide', listener)
}

/** Tells screen readers which language to speak. The platform's keyword for Amharic is not the standard's. */
export function declareLanguage(keyword: string): void {
  document.documentElement.lang = keyword === 'amh' ? 'am' : keyword
}
