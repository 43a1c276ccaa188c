import { expect } from 'vitest'
import { navigationRef } from '#/core/navigation/NavigationService'
import { RootNavigator } from '#/shell/RootNavigator'
import { mountAlone } from './mount'

/** All of the application's routes, at the first one. A test puts plain screens in the place of those that it opens. */
export async function mountNavigator(): Promise<void> {
  await mountAlone(<RootNavigator />)
  await expect.poll(() => navigationRef.isReady()).toBe(true)
}
