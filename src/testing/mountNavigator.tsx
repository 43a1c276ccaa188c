import { View } from 'react-native'
import { Provider } from 'react-redux'
import { expect } from 'vitest'
import { render } from 'vitest-browser-react'
import { navigationRef } from '#/core/navigation/NavigationService'
import { store } from '#/core/store/store'
import { RootNavigator } from '#/shell/RootNavigator'

/** All of the application's routes, at the first one. A test puts plain screens in the place of those that it opens. */
export async function mountNavigator({ height = 800 } = {}): Promise<void> {
  await render(
    <Provider store={store}>
      <View style={{ height }}>
        <RootNavigator />
      </View>
    </Provider>,
  )
  await expect.poll(() => navigationRef.isReady()).toBe(true)
}
