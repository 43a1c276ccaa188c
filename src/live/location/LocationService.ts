import { Alert, PermissionsAndroid } from 'react-native'
import { type Coordinates, inFigures } from '#/base/geo'
import { NavigationService } from '#/core/navigation/NavigationService'
import { store } from '#/core/store/store'
import { RemoteLogger } from '#/net/reports/RemoteLogger'
import { AwsUtils } from '#/platform/AwsUtils'
import { type Position, positionService } from '#/platform/position'
import { fetchReachability } from '#/platform/reachability'
import { Strings } from '#/strings/Strings'
import { showPermissions } from '#/ui/dialogs/showPermissions'
import { showErrorToast } from '#/ui/dialogs/toasts'

/** A place that a search found. Some searches tell at once where it lies. */
export type PlaceSuggestion = Partial<Coordinates> & {
  placeId: string
  full_text: string
  primary_text: string
  /** Who answered the search, and can tell more. */
  provider?: string
}

type FoundPlace = Omit<PlaceSuggestion, 'placeId' | 'provider'> & { place_id: string }

const { ACCESS_FINE_LOCATION, ACCESS_COARSE_LOCATION } = PermissionsAndroid.PERMISSIONS

/**
 * Asks for the location permission; a refusal leads the driver to the settings.
 * @public
 */
export async function checkLocationPermision(callback: (granted: boolean) => void): Promise<void> {
  const answers = await PermissionsAndroid.requestMultiple([ACCESS_FINE_LOCATION, ACCESS_COARSE_LOCATION])
  const granted = Object.values(answers).every(answer => answer === PermissionsAndroid.RESULTS.GRANTED)
  callback(granted)
  if (granted) return
  Alert.alert(Strings.titleLocaionPermission, Strings.msgLocationPermission, [
    { text: Strings.GoToSettings, onPress: showPermissions },
  ])
}

/** A fresh position of the phone. */
export async function getLatestLocation(): Promise<Position> {
  const granted = await new Promise<boolean>(resolve => checkLocationPermision(resolve))
  if (!granted) throw new Error('No Permission granted')
  return positionService.read()
}

const companyId = () => String(store.getState().session.company?.company_id || 1)

/**
 * The address of a place as text, or all that is known of it. There is always something to show: without an address
 * the coordinates, without a connection an empty text.
 */
export async function getAddressFromLatLng(place: Coordinates): Promise<string>
export async function getAddressFromLatLng(
  place: Coordinates,
  whole: 1,
): Promise<string | { address?: string }>
export async function getAddressFromLatLng(place: Coordinates, whole?: 1) {
  const { isConnected } = await fetchReachability()
  if (!isConnected) {
    showErrorToast(Strings.please_check_internet)
    return ''
  }
  try {
    const found = await AwsUtils.getAddress(place.latitude, place.longitude)
    return whole ? found : found.address || inFigures(place)
  } catch (error) {
    const screen_name = NavigationService.getRoute()?.name
    RemoteLogger.e('Getting Address', { screen_name, errorMsg: String(error) })
    return inFigures(place)
  }
}

/** Places that a typed text may mean, near a position. */
export async function getPlacesFromGoogle(
  text: string,
  latitude: number,
  longitude: number,
): Promise<PlaceSuggestion[]> {
  const { places, provider } = await AwsUtils.getPlaces(latitude, longitude, text, companyId())
  if (!places) return []
  const found: FoundPlace[] = JSON.parse(places)
  return found.map(({ place_id, full_text, primary_text, latitude, longitude }) => ({
    placeId: place_id,
    full_text,
    primary_text,
    latitude,
    longitude,
    provider,
  }))
}

/** Where a place lies that was found. */
export async function getPlaceLatLngFromGoogle(place: PlaceSuggestion): Promise<Coordinates> {
  const { placeId, full_text, provider = '', latitude, longitude } = place
  if (latitude && longitude) return { latitude, longitude }
  const { isConnected } = await fetchReachability()
  if (!isConnected) throw new Error(Strings.please_check_internet)
  const found = await AwsUtils.getPlaceDetail(placeId, full_text, provider, companyId())
  return { latitude: found.latitude, longitude: found.longitude }
}
