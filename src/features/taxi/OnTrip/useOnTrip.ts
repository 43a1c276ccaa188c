/*
 * Ties a trip control to the life of its screen: the state hook keeps one control, the external
 * store subscription redraws on its changes, and focus resets the stack and takes over the back
 * button.
 */
import { useFocusEffect } from '@react-navigation/native'
import { useCallback, useEffect, useState, useSyncExternalStore } from 'react'
import { exitApp, handleAndroidBackButton } from '#/app/core/navigation/AndroidBackButton'
import type { RouteParams } from '#/app/core/navigation/RouteParams'
import { createTripControl } from './createTripControl'

function leaveApplication(): true {
  exitApp()
  return true
}

export function useOnTrip(params: RouteParams['OnTrip']) {
  // The initializer runs for the first render only, so later params do not replace the control.
  const [control] = useState(() => createTripControl(params))
  const state = useSyncExternalStore(control.subscribe, control.read)
  useEffect(() => control.open(), [control])

  useFocusEffect(
    useCallback(() => {
      control.resetToHome()
      return handleAndroidBackButton(leaveApplication)
    }, [control]),
  )
  return { control, state }
}
