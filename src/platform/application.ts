import { keepNote, readNote } from './siteNotes'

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

const LANGUAGE = 'language'

/** The keyword of the language that a page of the application has spoken last. */
export const notedLanguage = (): string => readNote(LANGUAGE) ?? 'en'

/**
 * Tells screen readers which language to speak, and also pages that do not read the driver's data: `returned.html`, and
 * one that opens while another works. The platform calls Amharic "amh", the web standard "am".
 */
export function declareLanguage(keyword: string): void {
  document.documentElement.lang = keyword === 'amh' ? 'am' : keyword
  keepNote(LANGUAGE, keyword)
}
