import { StackActions, useNavigation, useRoute } from '@react-navigation/native'
import { useCallback } from 'react'

/**
 * Gives the function that closes this very screen. A request may open over it while it waits for the server, and going
 * back would then close the request.
 */
export function useClose(): () => void {
  const navigation = useNavigation()
  const { key } = useRoute()
  return useCallback(() => {
    const stack = navigation.getState()
    if (!stack?.routes.some(route => route.key === key)) return
    navigation.dispatch({ ...StackActions.pop(), source: key, target: stack.key })
  }, [navigation, key])
}
