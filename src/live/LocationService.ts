/*
 * Asks Android for the location permissions and reads one position, which goes through that
 * request each time, so a refusal both shows the alert and rejects the read.
 */
import { Alert, Linking, PermissionsAndroid } from 'react-native'
import { Strings } from '#/strings/Strings'

/**
 * Times are in milliseconds: a position up to 10 seconds old will do, and the read fails after 15.
 */
const FIX = { enableHighAccuracy: true, timeout: 15_000, maximumAge: 10_000 }
const { ACCESS_FINE_LOCATION, ACCESS_COARSE_LOCATION } = PermissionsAndroid.PERMISSIONS

/** Asks for the location permission; a refusal leads the driver to the settings. */
export async function checkLocationPermision(callback: (granted: boolean) => void): Promise<void> {
  const answers = await PermissionsAndroid.requestMultiple([ACCESS_FINE_LOCATION, ACCESS_COARSE_LOCATION])
  // Both must be granted: a driver who allows only the approximate position counts as refusing.
  const granted = Object.values(answers).every(answer => answer === PermissionsAndroid.RESULTS.GRANTED)
  // Answers before the alert opens, so the caller need not wait for the driver to close it.
  callback(granted)
  if (granted) return
  Alert.alert(Strings.titleLocaionPermission, Strings.msgLocationPermission, [
    { text: Strings.GoToSettings, onPress: () => Linking.openSettings() },
  ])
}

/** A fresh position of the phone. */
export async function getLatestLocation(): Promise<GeolocationCoordinates> {
  const granted = await new Promise<boolean>(resolve => checkLocationPermision(resolve))
  if (!granted) throw new Error('No Permission granted')
  return new Promise((resolve, reject) =>
    navigator.geolocation.getCurrentPosition(position => resolve(position.coords), reject, FIX),
  )
}
