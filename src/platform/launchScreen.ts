// A phone shows the application's art until that has drawn something itself. Here the page brings that art along.

const launchScreen = document.getElementById('launch')

/** The address of a picture that has come with the page. */
export const launchPicture = (name: string): string | undefined =>
  launchScreen?.querySelector<HTMLImageElement>(`[data-name="${name}"]`)?.src

export const isLaunching = (): boolean => !!launchScreen?.isConnected

export const leaveLaunchScreen = (): void => launchScreen?.remove()

/** Settles when the art has moved in. */
export async function untilLaunched(): Promise<void> {
  const movements = isLaunching() ? (launchScreen?.getAnimations({ subtree: true }) ?? []) : []
  await Promise.allSettled(movements.map(({ finished }) => finished))
}
