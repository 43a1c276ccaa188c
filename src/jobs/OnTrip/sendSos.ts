import { dialCall } from '#/actions/calls'
import { getLocateMeUrl } from '#/actions/tripSharing'
import type { Id } from '#/base/ids'
import { TRIP_TYPE_CARGO, USER_TYPE_DRIVER } from '#/config/codes/Constants'
import { type Service, serviceFacts } from '#/config/codes/services'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { store } from '#/core/store/store'
import { getAddressFromLatLng, getLatestLocation } from '#/live/location/LocationService'
import { tripApi } from '#/net/clients/tripApi'
import { Strings } from '#/strings/Strings'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { showToast } from '#/ui/dialogs/toasts'

/** Milliseconds in which the driver can read what became of the alert. */
const BEFORE_CALL = 500

/** Where the driver is: as fresh as the phone can tell, else as it was last known. */
async function findDriver() {
  try {
    const place = await getLatestLocation()
    return { ...place, address: await getAddressFromLatLng(place) }
  } catch (error) {
    console.log('No fresh position for the alert', error)
    const { region } = store.getState().session.current_location ?? {}
    return { latitude: region?.latitude ?? '', longitude: region?.longitude ?? '', address: 'not found' }
  }
}

/** Tells the driver's emergency contacts where he is, then calls for help where the edition has a number for it. */
export async function sendSos(jobId: Id, tripType: Service): Promise<void> {
  const endWait = ProgressDialog.show()
  const { latitude, longitude, address } = await findDriver()
  const { session } = store.getState()
  // Nobody can follow cargo: the platform has no page for it.
  const link = tripType === TRIP_TYPE_CARGO ? undefined : getLocateMeUrl(session, jobId, tripType)

  function finish(): void {
    endWait()
    if (EditionConfig.callOnSOS) setTimeout(() => dialCall(EditionConfig.sosPhoneNumber), BEFORE_CALL)
  }
  tripApi.callSos(
    {
      user_id: session.user?.id ?? '',
      trip_id: jobId,
      user_type: USER_TYPE_DRIVER,
      trip_type: serviceFacts[tripType].alertType(tripType),
      comment: link ? `${address}. ${link}` : address,
      latitude: String(latitude),
      longitude: String(longitude),
      address,
    },
    () => {
      finish()
      showToast(Strings.notification_sent)
    },
    finish,
  )
}
