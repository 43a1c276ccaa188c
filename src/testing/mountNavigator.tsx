import { expect } from 'vitest'
import { navigationRef } from '#/core/navigation/NavigationService'
import { RootNavigator } from '#/shell/RootNavigator'
import { mountAlone } from './mount'

/**
 * Mounts the application's navigator, which opens its first route. A test replaces the screens that it opens with plain
 * ones.
 */
export async function mountNavigator(): Promise<void> {
  await mountAlone(<RootNavigator />)
  await expect.poll(() => navigationRef.isReady()).toBe(true)
}
