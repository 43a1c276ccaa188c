// The splash picture is part of the page's HTML, so that it shows before the application's script has loaded.

const launchScreen = document.getElementById('launch')

/** The address of a picture that is part of the page's HTML. */
export const launchPicture = (name: string): string | undefined =>
  launchScreen?.querySelector<HTMLImageElement>(`[data-name="${name}"]`)?.src

export const isLaunching = (): boolean => !!launchScreen?.isConnected

export const leaveLaunchScreen = (): void => launchScreen?.remove()

/** Resolves when the opening animation of the splash picture has ended. */
export async function untilLaunched(): Promise<void> {
  const movements = isLaunching() ? (launchScreen?.getAnimations({ subtree: true }) ?? []) : []
  await Promise.allSettled(movements.map(({ finished }) => finished))
}
