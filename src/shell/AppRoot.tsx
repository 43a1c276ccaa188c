/*
 * Builds the frame around the screens: the navigator, the shared dialogs and the notices about the
 * phone. AppRoot waits for the stored data and only then mounts Application, whose hooks therefore
 * start with the restored store. useDeviceWatch supplies the state of connection, GPS, clock,
 * position and update, which Application hands to the strip, the bar and DeviceAlerts.
 */
import { useCallback, useEffect, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { Provider } from 'react-redux'
import { pStore, store } from '#/core/store/store'
import { CoverContext } from '#/platform/cover'
import { AlertDialog } from '#/ui/dialogs/AlertDialog'
import { BottomAlertDialog } from '#/ui/dialogs/BottomAlertDialog'
import { FlashMessage } from '#/ui/dialogs/FlashMessage'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { Snackbar } from '#/ui/dialogs/Snackbar'
import { DeviceAlerts } from './DeviceAlerts'
import { NoInternetStrip } from './NoInternetStrip'
import { RootNavigator } from './RootNavigator'
import { UpdateDialog } from './SplashScreen/UpdateDialog'
import { UpdateBar } from './UpdateBar'
import { useDeviceWatch } from './useDeviceWatch'
import { useWaitingAlarm } from './useWaitingAlarm'

/** Whether the stored data has been read. No screen is drawn before. */
function useRestored(): boolean {
  // Starts as false even if the data is already there, because then() never answers at once; the
  // first drawing is therefore empty.
  const [restored, setRestored] = useState(false)
  useEffect(() => {
    pStore.restored.then(() => setRestored(true))
  }, [])
  return restored
}

function Application() {
  const { setMockLocation, ...watch } = useDeviceWatch()
  useWaitingAlarm()
  // Should stay the same function from one drawing to the next: DeviceAlerts runs its effect again
  // whenever it gets a new one.
  const forgetMockLocation = useCallback(() => setMockLocation(false), [setMockLocation])

  // Of siblings that overlap, the later lies on top, so the strip comes after the navigator. The
  // update bar is there at 99 and gone at 100.
  return (
    <View style={styles.root}>
      <ProgressDialog onRef={ProgressDialog.register} />
      <AlertDialog onRef={AlertDialog.register} />
      <BottomAlertDialog onRef={BottomAlertDialog.register} />
      <RootNavigator />
      {watch.isInternetReachable !== true && <NoInternetStrip />}
      {watch.updateProgress > 0 && watch.updateProgress < 100 && (
        <UpdateBar progress={watch.updateProgress} />
      )}
      {/* The driver cannot work until he has dealt with these, so they show even above a request. */}
      <CoverContext value={false}>
        <UpdateDialog onRef={UpdateDialog.register} />
        <DeviceAlerts
          gpsConnected={watch.gpsConnected}
          autoTime={watch.autoTime}
          mockLocation={watch.mockLocation}
          onLocationReportsEnd={forgetMockLocation}
        />
      </CoverContext>
      <Snackbar />
      <FlashMessage onRef={FlashMessage.register} />
    </View>
  )
}

/** The whole application. */
export function AppRoot() {
  const restored = useRestored()
  return <Provider store={store}>{restored && <Application />}</Provider>
}

const styles = StyleSheet.create({ root: { flex: 1 } })
