/*
 * Draws a rental that the driver has in hand, on top of the shared ride view. `onTripScreen` joins
 * the control with the view; the view reads `state` and passes the handlers of `control` on. What
 * differs for a rental is settled here, such as the package row, the notes and the ways to contact
 * the passenger.
 */
import { STATUS_ARRIVED } from '#/config/codes/Constants'
import { Images } from '#/config/look/Images'
import { rentalService } from '#/features/rental/rentalService'
import { InfoRow } from '#/jobs/OnTrip/InfoRow'
import { onTripScreen } from '#/jobs/OnTrip/onTripScreen'
import { WaitCounter } from '#/jobs/OnTrip/WaitCounter'
import { ChangeButton, vehicleTypeChange } from '#/jobs/Ride/createProposal'
import { RideView } from '#/jobs/Ride/RideView'
import { Strings } from '#/strings/Strings'
import { createRentalControl, type RentalControl, type RentalState } from './createRentalControl'

/**
 * The wait counter shows only in the arrived state, and the package row only once its title has
 * been loaded.
 */
function RentalOnTripView({ control, state }: { control: RentalControl; state: RentalState }) {
  const { trip, packageTitle } = state
  // The conversion accepts both 1 and '1'. A missing flag becomes NaN, which equals nothing, so
  // the rental then counts as not manual.
  const isManual = Number(trip.is_manual) === 1
  return (
    <RideView
      canBeOpenEnded
      service={rentalService}
      control={control}
      state={state}
      unnamedPlace={isManual ? 'Not set' : undefined}
      counter={
        Number(trip.trip_status) === STATUS_ARRIVED && <WaitCounter readSeconds={control.secondsAtPickup} />
      }
      changes={<ChangeButton change={vehicleTypeChange} onPress={control.onChangeVehicleTypeClicked} />}
      details={{
        isPriceFirst: true,
        trip: {
          ...trip,
          trip_notes: trip.rental_notes,
          // If the rider's record could not be loaded, the driver can still write to him.
          user: isManual || !trip.user_id ? undefined : (trip.user ?? {}),
        },
        // The passenger of a manual rental can only be called.
        ...(isManual && { messageNumber: '' }),
        children: !!packageTitle && (
          <InfoRow icon={Images.ic_clock} label={Strings.PackageType} value={packageTitle} />
        ),
      }}
    />
  )
}

/** A rental from the driver's acceptance to its end. */
export const RentalOnTrip = onTripScreen(createRentalControl, RentalOnTripView)
