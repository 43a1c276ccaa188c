/*
 * Turns events from the phone into React state and ties background work to the life of one
 * component. On mount, useDeviceWatch starts the session's fetching and subscribes to bus events,
 * reachability and changes of the application's state; on unmount it ends them all. Each such
 * change is logged, and on phones with overlays it also updates the bubble and checks the
 * automatic time setting.
 */
import { useEffect, useState } from 'react'
import { AppState, type AppStateStatus } from 'react-native'
import { useSelector } from 'react-redux'
import { listenToAll } from '#/core/EventBus'
import { NavigationService } from '#/core/navigation/NavigationService'
import { type State, store } from '#/core/store/store'
import { RemoteLogger } from '#/net/reports/RemoteLogger'
import { AwsUtils } from '#/platform/AwsUtils'
import { device } from '#/platform/device'
import { followReachability } from '#/platform/reachability'
import { keepScreenOn } from '#/platform/wakeLock'
import { followSessionNeeds } from './sessionNeeds'

const OWNER = 'App'
/**
 * Android has a separate permission for drawing over other applications since API level 23.
 * Elsewhere the bubble is neither shown nor hidden.
 */
const hasOverlays = device.isAndroid && device.apiLevel >= 23

/** Shows a bubble above other applications while a driver is online, so that he gets back with one tap. */
async function updateBubble(state: AppStateStatus): Promise<void> {
  const { isOnline, is_logged_in } = store.getState().session
  const allowed = await AwsUtils.canDrawOverlays()
  // All four conditions must hold, and every other case hides the bubble, so coming to the front,
  // going offline or losing the permission clears it at the next change of state.
  if (allowed && isOnline === true && is_logged_in === true && state !== 'active') AwsUtils.showBubble()
  else AwsUtils.hideBubble()
}

/** Follows the phone's network, position service and clock, and whether the application is in front. */
export function useDeviceWatch() {
  // These start at the values for a phone without trouble, so nothing looks wrong before the first
  // report comes.
  const [isInternetReachable, setInternetReachable] = useState<boolean | null>(true)
  const [gpsConnected, setGpsConnected] = useState(true)
  const [autoTime, setAutoTime] = useState(true)
  const [mockLocation, setMockLocation] = useState(false)
  const [updateProgress, setUpdateProgress] = useState(0)

  const isWorking = useSelector(({ session }: State) => session.is_logged_in && session.isOnline)
  // React takes the returned value as the cleanup, so it runs when isWorking changes or the
  // component unmounts.
  useEffect(() => (isWorking ? keepScreenOn() : undefined), [isWorking])

  useEffect(() => {
    // A change event does not come for the state the application is already in, so a bubble left
    // from before would stay without this call.
    if (hasOverlays) AwsUtils.hideBubble()
    RemoteLogger.setRemoteLogger()
    const stopAsking = followSessionNeeds()

    const stopListening = listenToAll(OWNER, {
      OTAUpdate: setUpdateProgress,
      gps_changed: ({ gps_status }) => setGpsConnected(gps_status),
      location_ismock: setMockLocation,
    })
    const unfollow = followReachability(state => setInternetReachable(state.isInternetReachable))

    // A failed check is only logged and leaves autoTime at its last value.
    const checkClock = () =>
      AwsUtils.checkTimeZoneAuto().then(setAutoTime, error => console.log('Automatic time', error))
    const appState = AppState.addEventListener('change', state => {
      const screen_name = NavigationService.getRoute()?.name || 'ScreenNotFound'
      RemoteLogger.i('AppState', { event_name: state, screen_name })
      // Without overlays the clock is not checked either, so autoTime stays true there.
      if (!hasOverlays) return
      updateBubble(state)
      checkClock()
    })

    return () => {
      stopAsking()
      appState.remove()
      unfollow()
      stopListening()
    }
  }, [])

  return { isInternetReachable, gpsConnected, autoTime, mockLocation, setMockLocation, updateProgress }
}
