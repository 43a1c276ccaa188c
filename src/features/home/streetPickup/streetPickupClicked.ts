import type { Coordinates } from '#/base/geo'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { keepAsker } from '#/core/navigation/asker'
import { NavigationService } from '#/core/navigation/NavigationService'
import { store } from '#/core/store/store'
import { openWorkOrHome } from '#/live/inHand/workScreens'
import { getLatestLocation } from '#/live/location/LocationService'
import { isBusy } from '#/rules/isOnTrip'
import { Strings } from '#/strings/Strings'
import { BottomAlertDialog } from '#/ui/dialogs/BottomAlertDialog'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { giveUp, startStreetPickup } from './startStreetPickup'
import { getStreetVehicleTypes } from './vehicleTypes'

const needsDetails = () =>
  store.getState().session.company_config?.trip_config.street_pickup_detail_required === 'Y'

function openEstimate(location: Coordinates): void {
  ProgressDialog.hide()
  if (needsDetails()) NavigationService.navigate('StreetPickUpInfo', { location, type: 2 })
  else NavigationService.push('StreetPickupTrip', { location })
}

function start(location: Coordinates): void {
  getStreetVehicleTypes(vehicleTypeList => {
    if (!vehicleTypeList) return ProgressDialog.hide()
    const [first, second] = vehicleTypeList
    const marked = second && {
      selectedVehicleTypeId: first?.vehicle_type_id,
      selectedVehicleTitle: first?.title,
    }
    const offer = { location, vehicleTypeList, ...marked }
    if (!needsDetails()) return startStreetPickup(offer)
    ProgressDialog.hide()
    NavigationService.navigate('StreetPickUpInfo', { ...offer, type: 1 })
  })
}

/** A button of the dialog. It reads the car's position and goes on from there. */
const fromHere = (title: string, goOn: (location: Coordinates) => void) => ({
  title,
  onPress() {
    BottomAlertDialog.hide()
    // The driver may have come here from a running job. Then no other trip can start, and he is led back to that job.
    if (isBusy()) return openWorkOrHome()
    ProgressDialog.show()
    keepAsker(getLatestLocation()).then(
      ({ latitude, longitude }) => (isBusy() ? ProgressDialog.hide() : goOn({ latitude, longitude })),
      () => giveUp(Strings.msgNoLocationFound),
    )
  },
})

/** Asks whether to start a trip with a passenger from the street, at once or after an estimate. */
export function streetPickupClicked(): void {
  BottomAlertDialog.show({
    title: Strings.StreetPickup,
    message: Strings.start_trip_confirmation_message,
    cancelable: true,
    positiveButton: fromHere(Strings.Tap_To_Start, start),
    negativeButton: EditionConfig.enableDestinationOnStreetPickup
      ? fromHere(Strings.get_estimate, openEstimate)
      : undefined,
  })
}
