/** Leaves the application; `onExit` hears of it and ends what would go on by itself. */
export { exitApp, onExit } from 'phone-views'

/** Loads the application's script anew. */
export function restartApp(): void {
  location.reload()
}
