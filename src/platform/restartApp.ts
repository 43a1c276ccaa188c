export function restartApp(): void {
  location.reload()
}
