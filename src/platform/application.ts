/** Leaves the application; `onExit` hears of it and ends what would go on by itself. */
/** The direction of writing in which the application is laid out. */
export { exitApp, holdBackButton, layOut, onExit, useDirection } from 'phone-views'
export { restartApp } from './restartApp'

/** Tells screen readers which language to speak. The platform's keyword for Amharic is not the standard's. */
export function declareLanguage(keyword: string): void {
  document.documentElement.lang = keyword === 'amh' ? 'am' : keyword
}
