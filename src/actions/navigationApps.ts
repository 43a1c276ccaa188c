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

/** Only Android tells which applications are installed. On other systems this assumes that they all are. */
const isInstalled = async (packageId: string) => !device.isAndroid || AwsUtils.isAppInstalled(packageId)

export const unableToOpen = (name: string): string => Strings.formatString(Strings.unableToOpen, name)

const showUnableToOpen = (name: string) => showErrorToast(unableToOpen(name))

function reportUnopened(name: string, event: string, error: unknown): void {
  Slack.post({ event, message: errorText(error) })
  showUnableToOpen(name)
}

export const getWazeUrl = (latitude: Degrees, longitude: Degrees): string =>
  `waze://?ll=${latitude},${longitude}&navigate=yes`

/** Other code may know this by its name, so keep it. Build nothing on it. */
export const checkHasWaze = (latitude: Degrees, longitude: Degrees): Promise<boolean> =>
  Linking.canOpenURL(getWazeUrl(latitude, longitude))

/** Whether the phone has a navigation application. In spite of the name this opens none: the driver chooses one. */
export const openNavigation = async (
  _latitude: Degrees,
  _longitude: Degrees,
  _waypoints?: readonly Waypoint[],
): Promise<boolean> => (await isInstalled(WAZE)) || isInstalled(GOOGLE_MAPS)

/** Opens Google Maps with the way to a place, past the waypoints. */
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

/** Opens Waze with the way to a place, and tells whether that worked. Waze cannot take waypoints. */
export async function openWaze(
  latitude: Degrees,
  longitude: Degrees,
  _waypoints?: readonly Waypoint[],
): Promise<boolean> {
  if (await isInstalled(WAZE)) {
    try {
      await openApplication(getWazeUrl(latitude, longitude))
      return true
    } catch (error) {
      reportUnopened('Waze', 'Waze Not Opened', error)
    }
  } else showUnableToOpen('Waze')
  return false
}
