import { Alert, PermissionsAndroid } from 'react-native'
import { type Coordinates, inFigures } from '#/base/geo'
import { NavigationService } from '#/core/navigation/NavigationService'
import { store } from '#/core/store/store'
import { RemoteLogger } from '#/net/reports/RemoteLogger'
import { AwsUtils } from '#/platform/AwsUtils'
import { findPrecise, type Position, positionService } from '#/platform/position'
import { fetchReachability } from '#/platform/reachability'
import { Strings } from '#/strings/Strings'
import { showPermissions } from '#/ui/dialogs/showPermissions'
import { showErrorToast } from '#/ui/dialogs/toasts'

/** A place that a search has found. Some searches return its coordinates at once. */
export type PlaceSuggestion = Partial<Coordinates> & {
  placeId: string
  full_text: string
  primary_text: string
  /** The map service that answered the search. It must also be asked for the details. */
  provider?: string
}

type FoundPlace = Omit<PlaceSuggestion, 'placeId' | 'provider'> & { place_id: string }

const { ACCESS_FINE_LOCATION, ACCESS_COARSE_LOCATION } = PermissionsAndroid.PERMISSIONS

/**
 * Asks the driver for the location permission. If he refuses, he is offered the settings.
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

async function expectPermission(): Promise<void> {
  const granted = await new Promise<boolean>(resolve => checkLocationPermision(resolve))
  if (!granted) throw new Error('No Permission granted')
}

/** Reads the phone's position anew. */
export async function getLatestLocation(): Promise<Position> {
  await expectPermission()
  return positionService.read()
}

/** Searches for a position that is precise enough to work by. Resolves with nothing if the phone gives none. */
export async function findPreciseLocation(): Promise<Position | undefined> {
  await expectPermission()
  return findPrecise()
}

const companyId = () => String(store.getState().session.company?.company_id || 1)

/**
 * The address of a place as text, or with `whole` everything that is known of it. Never rejects: if no address is
 * found, the coordinates are returned, and without a network an empty text.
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

/** Finds places near a position by the text that the driver has typed. */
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

/** The coordinates of a place that a search has found. */
export async function getPlaceLatLngFromGoogle(place: PlaceSuggestion): Promise<Coordinates> {
  const { placeId, full_text, provider = '', latitude, longitude } = place
  if (latitude && longitude) return { latitude, longitude }
  const { isConnected } = await fetchReachability()
  if (!isConnected) throw new Error(Strings.please_check_internet)
  const found = await AwsUtils.getPlaceDetail(placeId, full_text, provider, companyId())
  return { latitude: found.latitude, longitude: found.longitude }
}
