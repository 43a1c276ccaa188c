import { dialCall } from '#/actions/calls'
import { getLocateMeUrl } from '#/actions/tripSharing'
import { type Coordinates, inFigures } from '#/base/geo'
import type { Id } from '#/base/ids'
import { TRIP_TYPE_CARGO, USER_TYPE_DRIVER } from '#/config/codes/Constants'
import { type Service, serviceFacts } from '#/config/codes/services'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { store } from '#/core/store/store'
import { getAddressFromLatLng, getLatestLocation } from '#/live/location/LocationService'
import { tripApi } from '#/net/clients/tripApi'
import { Strings } from '#/strings/Strings'
import { showToast } from '#/ui/dialogs/toasts'

/** Milliseconds. The alert leaves before the dialler takes the phone. */
const BEFORE_CALL = 500

/**
 * Tells the driver's emergency contacts where he is, and calls for help where the edition has a number for it. Neither
 * waits for anything: he is where he was last seen. His address follows, once it is known.
 */
export async function sendSos(jobId: Id, tripType: Service): Promise<void> {
  const { session } = store.getState()
  // Nobody can follow cargo: the platform has no page for it.
  const link = tripType === TRIP_TYPE_CARGO ? undefined : getLocateMeUrl(session, jobId, tripType)

  function alert(place: Coordinates | undefined, address: string, onSent = () => {}): void {
    tripApi.callSos(
      {
        user_id: session.user?.id ?? '',
        trip_id: jobId,
        user_type: USER_TYPE_DRIVER,
        trip_type: serviceFacts[tripType].alertType(tripType),
        comment: link ? `${address}. ${link}` : address,
        latitude: String(place?.latitude ?? ''),
        longitude: String(place?.longitude ?? ''),
        address,
      },
      onSent,
    )
  }

  const { region } = session.current_location ?? {}
  const lastSeen = region ? inFigures(region) : 'not found'
  alert(region, lastSeen, () => showToast(Strings.notification_sent))
  if (EditionConfig.callOnSOS) setTimeout(() => dialCall(EditionConfig.sosPhoneNumber), BEFORE_CALL)

  try {
    const place = await getLatestLocation()
    const address = await getAddressFromLatLng(place)
    if (address && address !== lastSeen) alert(place, address)
  } catch (error) {
    console.log('No fresh position for the alert', error)
  }
}
