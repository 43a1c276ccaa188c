/*
 * Builds the state and the handlers behind the rental screen from shared parts: the job control,
 * the ride look-ups and the proposal of another vehicle type. They work on one screen state. Once
 * a record has been applied, `onApplied` starts the look-ups it calls for, and `onStop` ends the
 * ride look-ups and the proposal.
 */
import type { RouteParams } from '#/core/navigation/RouteParams'
import type { RentalRecord } from '#/core/records/rental'
import { note } from '#/core/store/jobNotes'
import { rentalService } from '#/features/rental/rentalService'
import { createJobControl, type JobControl } from '#/jobs/OnTrip/createJobControl'
import { confirmEnd } from '#/jobs/OnTrip/jobDialogs'
import { createProposal, vehicleTypeChange } from '#/jobs/Ride/createProposal'
import { createRideLookUps } from '#/jobs/Ride/createRideLookUps'
import { firstRideState, type RideState } from '#/jobs/Ride/rideState'
import { rentalTripApi } from '#/net/clients/rentalTripApi'
import { phoneTime } from '#/platform/phoneClock'
import { createScreenState } from '#/ui/createScreenState'
import { onChangeVehicleTypeClicked } from './onChangeVehicleTypeClicked'

export type RentalState = RideState & { trip: RentalRecord; packageTitle?: string }

/**
 * The control of a rental. In addition to what the control of every job does, it finds the rental's package, and starts
 * the meter of a rental without a destination.
 */
export function createRentalControl(params: RouteParams['RentalOnTrip']) {
  const screen = createScreenState<RentalState>(firstRideState)
  const { read, write } = screen
  const lookUps = createRideLookUps(screen, rentalService.type, rentalTripApi)
  // The proposal needs the job, and the job needs the proposal's listeners. The function `() =>
  // job` breaks this circle by putting off the read: `job` has no value yet at this point, and
  // reading it here would throw.
  const vehicleType = createProposal(
    { ...vehicleTypeChange, agreed: 'r_vehicletype_change', declined: 'RCancelVehicleTypeChange' },
    screen,
    () => job,
  )

  // The title in the state serves as the guard, so later records do not ask again. A reply without
  // a title leaves it unset, and the next applied record asks once more.
  function getPackageDetails({ package_id }: RentalRecord): void {
    if (!package_id || read().packageTitle) return
    rentalTripApi.getPackageDetails({ _path: package_id }, reply =>
      write({ packageTitle: reply?.rental_package_title }),
    )
  }

  // The start time goes into the job's notes, while the distance and time on the screen begin at
  // 0.
  function startMeter(): void {
    note({ type: rentalService.type, id: job.id }, { startTimeStamp: phoneTime() })
    write({ distance: 0, time: 0 })
  }

  const job: JobControl = createJobControl<RentalRecord>(rentalService, screen, params?.trip, {
    beforeStep: confirmEnd,
    adapt: lookUps.withoutOldVehicleType,
    // The meter starts only if the record was applied because of a step. A record applied for
    // another cause must not overwrite the start time of a running meter.
    onApplied(trip, cause) {
      if (cause === 'step' && rentalService.isMeasured?.(trip)) startMeter()
      vehicleType.look(trip)
      lookUps.getRider(trip)
      lookUps.getVehicleType(trip)
      getPackageDetails(trip)
    },
    onStop() {
      lookUps.stop()
      vehicleType.stop()
    },
    listeners: vehicleType.listeners,
  })

  return {
    screen,
    control: {
      ...job,
      // The trip is read at the moment of the tap, so the handler works with the latest record and
      // not the one the screen was opened with.
      onChangeVehicleTypeClicked: () => onChangeVehicleTypeClicked(read().trip, vehicleType),
    },
  }
}

export type RentalControl = ReturnType<typeof createRentalControl>['control']
