import { Alert, type AlertButton, type Permission, PermissionsAndroid } from 'react-native'
import { AwsUtils } from '#/platform/AwsUtils'
import { device } from '#/platform/device'
import { Strings } from '#/strings/Strings'
import { showPermissions } from '#/ui/dialogs/showPermissions'

const { ACCESS_COARSE_LOCATION, ACCESS_FINE_LOCATION, ACCESS_BACKGROUND_LOCATION } =
  PermissionsAndroid.PERMISSIONS

const isAndroid = (apiLevel: number) => device.isAndroid && device.apiLevel >= apiLevel

async function request(permissions: Permission[]): Promise<boolean[]> {
  const answers = await PermissionsAndroid.requestMultiple(permissions)
  return permissions.map(permission => answers[permission] === PermissionsAndroid.RESULTS.GRANTED)
}

function showRefusal(...more: AlertButton[]): void {
  Alert.alert(Strings.titleLocaionPermission, Strings.msgLocationPermission, [
    { text: Strings.GoToSettings, onPress: showPermissions },
    ...more,
  ])
}

/** Tells the driver why the application needs his position also while it is not in front. */
const explainBackgroundLocation = () =>
  new Promise<void>(resolve =>
    Alert.alert(Strings.bg_location_title, Strings.bg_location_message, [
      { text: Strings.allow, onPress: () => resolve() },
    ]),
  )

async function askOnAndroid(): Promise<boolean> {
  const wanted: Permission[] = [ACCESS_COARSE_LOCATION, ACCESS_FINE_LOCATION]
  if (isAndroid(29)) {
    if (await PermissionsAndroid.check(ACCESS_BACKGROUND_LOCATION)) return true
    await explainBackgroundLocation()
    wanted.push(ACCESS_BACKGROUND_LOCATION)
  }
  const answers = await request(wanted)
  if (answers.every(Boolean)) return true
  showRefusal()
  return false
}

async function askOnApple(): Promise<boolean> {
  // The platform layer uses Android's names for the "while in use" and "always" permissions here too.
  const answers = await request([ACCESS_FINE_LOCATION, ACCESS_BACKGROUND_LOCATION])
  if (answers.some(Boolean)) return true
  showRefusal({ text: Strings.not_now })
  return false
}

/** Asks the driver for the permissions by which he can be found and reached while another application is in front. */
export const LocationPermissionHelper = {
  /** Calls back if the application may read the position. If it may not, `callback` is never called. */
  async askForLocationPermission(callback: (granted: true) => void): Promise<void> {
    const granted = await (device.isIOS ? askOnApple() : askOnAndroid())
    if (!granted) return
    callback(true)
    LocationPermissionHelper.askForOverlay()
  },

  async askForOverlay(): Promise<void> {
    if (!isAndroid(23) || (await AwsUtils.canDrawOverlays())) return
    Alert.alert(Strings.overlay_permission, Strings.overlay_permission_note, [
      {
        text: Strings.allow,
        onPress() {
          AwsUtils.askForDispalayOverOtherAppsPermission().catch(error => console.log('Overlay', error))
          LocationPermissionHelper.askForBatteryOptimization()
        },
      },
    ])
  },

  async askForBatteryOptimization(): Promise<void> {
    if (isAndroid(23)) await AwsUtils.checkForBatteryOptimizationPermission()
  },
}
