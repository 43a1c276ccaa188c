import { NavigationContainer } from '@react-navigation/native'
import { createStackNavigator } from '@react-navigation/stack'
import type { ComponentType } from 'react'
import { View } from 'react-native'
import { Provider } from 'react-redux'
import { expect } from 'vitest'
import { render } from 'vitest-browser-react'
import { navigationRef } from '#/app/core/navigation/NavigationService'
import { store } from '#/app/core/store/store'
import { AlertDialog } from '#/ui/dialogs/AlertDialog'
import { BottomAlertDialog } from '#/ui/dialogs/BottomAlertDialog'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { Snackbar } from '#/ui/dialogs/Snackbar'

// For the tests of what opens from the taxi's map: some screens in a stack, under the real dialogs.

const Stack = createStackNavigator()

const Blank = () => null

/** The stack begins at a blank "Home", and has blank screens for a request, a trip and a fare. */
export async function mountStack(screens: Record<string, ComponentType<never>>): Promise<void> {
  const all = { Home: Blank, NewRequestScreen: Blank, OnTrip: Blank, FareBreakdownView: Blank, ...screens }
  await render(
    <Provider store={store}>
      <View style={{ height: 844 }}>
        <ProgressDialog onRef={ProgressDialog.register} />
        <AlertDialog onRef={AlertDialog.register} />
        <BottomAlertDialog onRef={BottomAlertDialog.register} />
        <NavigationContainer ref={navigationRef} documentTitle={{ enabled: false }}>
          <Stack.Navigator screenOptions={{ headerShown: false, animation: 'none' }}>
            {Object.entries(all).map(([name, screen]) => (
              <Stack.Screen key={name} name={name} component={screen as ComponentType} />
            ))}
          </Stack.Navigator>
        </NavigationContainer>
        <Snackbar />
      </View>
    </Provider>,
  )
  await expect.poll(() => navigationRef.isReady()).toBe(true)
}

export const routeNames = () => navigationRef.getRootState()?.routes.map(({ name }) => name)

/** A service whose answers come when the test gives them, in any order. */
export function heldAnswers<Answer>() {
  const waiting: ((answer: Answer) => void)[] = []
  return {
    ask: () => new Promise<Answer>(resolve => waiting.push(resolve)),
    /** Waits for the question with this number, counted from 0, and answers it. */
    async give(question: number, answer: Answer): Promise<void> {
      await expect.poll(() => waiting.length).toBeGreaterThan(question)
      waiting[question]?.(answer)
      // What the answer would change is on the screen after two frames.
      await new Promise(requestAnimationFrame)
      await new Promise(requestAnimationFrame)
    },
  }
}
