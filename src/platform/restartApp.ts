/** Loads the application's script anew. */
export function restartApp(): void {
  location.reload()
}
