import { Linking } from 'react-native'
import { type Degrees, inFigures, type Waypoint } from '#/base/geo'
import { errorText } from '#/net/reports/reportFields'
import { Slack } from '#/net/reports/Slack'
import { AwsUtils } from '#/platform/AwsUtils'
import { device } from '#/platform/device'
import { openApplication } from '#/platform/openApplication'
import { Strings } from '#/strings/Strings'
import { showErrorToast } from '#/ui/dialogs/toasts'

const GOOGLE_MAPS = 'com.google.android.apps.maps'
const WAZE = 'com.waze'
const DIRECTIONS = 'https://www.google.com/maps/dir/'

/** Only Android tells which applications there are. */
const isInstalled = async (packageId: string) => !device.isAndroid || AwsUtils.isAppInstalled(packageId)

const showUnableToOpen = (name: string) => showErrorToast(Strings.formatString(Strings.unableToOpen, name))

function reportUnopened(name: string, event: string, error: unknown): void {
  Slack.post({ event, message: errorText(error) })
  showUnableToOpen(name)
}

export const getWazeUrl = (latitude: Degrees, longitude: Degrees): string =>
  `waze://?ll=${latitude},${longitude}&navigate=yes`

/** Others know it by its name: keep it, but build nothing on it. */
export const checkHasWaze = (latitude: Degrees, longitude: Degrees): Promise<boolean> =>
  Linking.canOpenURL(getWazeUrl(latitude, longitude))

/** Whether there is an application that can lead the driver. It opens none: he chooses. */
export const openNavigation = async (
  _latitude: Degrees,
  _longitude: Degrees,
  _waypoints?: readonly Waypoint[],
): Promise<boolean> => (await isInstalled(WAZE)) || isInstalled(GOOGLE_MAPS)

/** Leads the driver to a place, past the waypoints. */
export async function openGoogleMap(
  latitude: Degrees,
  longitude: Degrees,
  _retry?: boolean,
  waypoints: readonly Waypoint[] = [],
): Promise<void> {
  if (!(await isInstalled(GOOGLE_MAPS))) return showUnableToOpen('Google Maps')
  const stops = waypoints.map(inFigures).join('|')
  const past = stops && `&waypoints=${stops}`
  try {
    await Linking.openURL(
      `${DIRECTIONS}?api=1&destination=${latitude},${longitude}&travelmode=driving${past}`,
    )
  } catch (error) {
    reportUnopened('Google Maps', 'Google Map Not Opened', error)
  }
}

/** Leads the driver to a place. Waze knows no waypoints. */
export async function openWaze(
  latitude: Degrees,
  longitude: Degrees,
  waypoints?: readonly Waypoint[],
): Promise<void> {
  if (!(await isInstalled(WAZE))) return showUnableToOpen('Waze')
  try {
    await openApplication(getWazeUrl(latitude, longitude))
  } catch (error) {
    reportUnopened('Waze', 'Waze Not Opened', error)
    if (device.isIOS) setTimeout(() => openGoogleMap(latitude, longitude, false, waypoints), 500)
  }
}
