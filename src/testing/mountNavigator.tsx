import { expect } from 'vitest'
import { navigationRef } from '#/core/navigation/NavigationService'
import { RootNavigator } from '#/shell/RootNavigator'
import { mountAlone } from './mount'

/**
 * Mounts the application's navigator, which opens its first route. The test itself must put plain screens in the place
 * of those that open.
 */
export async function mountNavigator(): Promise<void> {
  await mountAlone(<RootNavigator />)
  await expect.poll(() => navigationRef.isReady()).toBe(true)
}
