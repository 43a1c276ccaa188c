/*
 * Turns the trip's state and control into the props of the shared RideView, which does the
 * drawing. Presses go back through the control, so nothing about the trip is changed here. Session
 * data and edition switches decide which optional parts RideView receives.
 */
import { useSelector } from 'react-redux'
import { callEnageOnTrip } from '#/actions/callMasking'
import { STATUS_ARRIVED, STATUS_IN_PROGRESS } from '#/config/codes/Constants'
import { EditionConfig } from '#/config/edition/EditionConfig'
import type { State } from '#/core/store/store'
import { ChangeButton, vehicleTypeChange } from '#/jobs/Ride/createProposal'
import { RideView } from '#/jobs/Ride/RideView'
import type { OnTripState, TripControl } from './createTripControl'
import { TripCounter } from './TripCounter'
import { taxiService } from './taxiService'
import { luggageChange } from './tripChanges'

export function OnTripView({ control, state }: { control: TripControl; state: OnTripState }) {
  const isVerificationShown = useSelector(
    ({ session }: State) => session.company_config?.module_config.verified_user_enabled === 'Y',
  )
  // Converted because the comparisons below are strict: a status held as text would match neither
  // constant, and a missing one becomes NaN, which hides the counter.
  const status = Number(state.trip.trip_status)
  // Arrival is enough to show the counter, whereas a trip in progress also needs the waiting
  // timer. With the timer off, moving from arrived to in progress makes this false and removes the
  // counter.
  const isWaitShown =
    status === STATUS_ARRIVED || (status === STATUS_IN_PROGRESS && EditionConfig.waitingTimerEnabled)

  return (
    <RideView
      canBeSwiped
      isEmptyAtZero
      hasWayBack
      service={taxiService}
      control={control}
      state={state}
      counter={isWaitShown && <TripCounter trip={state.trip} control={control} />}
      changes={
        <>
          <ChangeButton change={vehicleTypeChange} onPress={control.onChangeVehicleTypeClicked} />
          <ChangeButton change={luggageChange} onPress={control.onChangeLuggageOnceArrived} />
        </>
      }
      rider={{
        isVerificationShown,
        userTripsCount: EditionConfig.showTripCountOnTrip ? state.userTripsCount : undefined,
        runningFare: EditionConfig.onTripPricing ? state.pricingOnTrip?.amount : undefined,
        call: EditionConfig.engageServiceEnable ? callEnageOnTrip : undefined,
      }}
      details={{ plus: '+' }}
    />
  )
}
