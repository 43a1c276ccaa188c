/*
 * Draws the steps from vehicle type to destination to price, with all values and actions taken
 * from `useStreetPickupTrip`. The type field is there only if several types can be chosen;
 * otherwise the type of the driver's own vehicle counts and the destination comes first. A new
 * choice of type or destination empties `trip.amount`, so the price and the start button disappear
 * together until the new price is in.
 */
import { Images } from '#/config/look/Images'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { StreetForm } from '#/features/home/streetPickup/StreetForm'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
import { ChoiceField } from '#/ui/forms/ChoiceField'
import { LoadFailed } from '#/ui/screen/LoadFailed'
import { useStreetPickupTrip } from './useStreetPickupTrip'

/**
 * `params` may be missing. The hook then gets undefined as `userData`, and pricing goes on without
 * a passenger.
 */
type Props = { route: { params?: RouteParams['StreetPickupTrip'] } }

/** Shows the price of a street pickup before it starts. Each field appears once the one above it is filled in. */
export function StreetPickupTrip({ route }: Props) {
  const trip = useStreetPickupTrip(route.params?.userData)
  return (
    <StreetForm title={Strings.StreetPickup}>
      {trip.vehicle.status === 'failed' && <LoadFailed onRetry={trip.vehicle.reload} />}
      {trip.isMultipleVehicleData && (
        <ChoiceField label={Strings.select_vehicle_type} value={trip.typeTitle} onPress={trip.chooseType} />
      )}
      {trip.hasType && (
        <ChoiceField
          label={Strings.select_destination}
          value={trip.address}
          onPress={trip.chooseDestination}
        />
      )}
      {!!trip.amount && (
        <>
          <ChoiceField
            label={Strings.est_amount}
            value={trip.amount}
            rightIcon={Images.ic_InfoBlueIcon}
            rightIconLabel={Strings.FareBreakdown}
            onPress={trip.openBreakdown}
          />
          <Button title={Strings.Tap_To_Start} onPress={trip.startStreetPickup} />
        </>
      )}
    </StreetForm>
  )
}
