/*
 * Lays out the on-trip screen of a ride from a state and a control that the caller owns. The
 * trip's status steers it: until the ride is under way, title, address and map are about the
 * pickup, afterwards about the drop-off, and the main button offers the step that follows the
 * present status. Services differ only in the flags, slots and extra props that they pass. Status
 * steps, navigation and cancelling go back through `control`, while sharing the trip is done here.
 */
import type { ComponentProps, ReactNode } from 'react'
import { StyleSheet, View } from 'react-native'
import { useSelector } from 'react-redux'
import { shareTrip } from '#/actions/tripSharing'
import { STATUS_ARRIVED, STATUS_IN_PROGRESS } from '#/config/codes/Constants'
import { Images } from '#/config/look/Images'
import type { TripRecord } from '#/core/records/taxi'
import { type State, store } from '#/core/store/store'
import type { JobControl } from '#/jobs/OnTrip/createJobControl'
import { JobMap } from '#/jobs/OnTrip/JobMap'
import type { JobService } from '#/jobs/OnTrip/JobService'
import { StatusButton, type Steps, USUAL_STEPS } from '#/jobs/OnTrip/StatusButton'
import { UnderWayButtons } from '#/jobs/OnTrip/UnderWayButtons'
import { WaitingJobs } from '#/jobs/OnTrip/WaitingJobs'
import { WayFrame } from '#/jobs/OnTrip/WayFrame'
import { Strings } from '#/strings/Strings'
import { MapButton } from '#/ui/buttons/MapButton'
import { useCorner } from '#/ui/buttons/useCorner'
import { useIsHalf } from '#/ui/screen/useIsTurned'
import { RiderRow } from './RiderRow'
import type { RideState } from './rideState'
import { TripDetails } from './TripDetails'
import { TripSummary } from './TripSummary'

type Props = {
  /**
   * Only the type is needed, to tell what kind of trip is shared.
   */
  service: Pick<JobService<TripRecord>, 'type'>
  control: JobControl
  state: RideState
  /** Shown in the header in place of both addresses, for a ride that was not booked to a place. */
  unnamedPlace?: string
  canBeSwiped?: boolean
  /** The rider may name no destination. The driver is led to the pickup all the same. */
  canBeOpenEnded?: boolean
  /** As for `TripSummary`. */
  isEmptyAtZero?: boolean
  /** Whether the map has the button that brings it back to the driver. */
  hasWayBack?: boolean
  /** The waiting time, in the statuses in which the service shows it. */
  counter: ReactNode
  /** The `ChangeButton`s, from the lowest upwards. They show at the pickup. */
  changes: ReactNode
  /** What the service adds to the rider's row, and to the details. */
  rider?: Partial<ComponentProps<typeof RiderRow>>
  /**
   * Spread after the props set here, as `rider` is, so a service can replace one of them, such as
   * `onCancelTrip`, and not just add to them.
   */
  details?: Partial<ComponentProps<typeof TripDetails>>
}

/**
 * The spread has to come first: the entry for `STATUS_ARRIVED` then wins over one in
 * `USUAL_STEPS`, and the other statuses keep their usual step.
 */
const STEPS: Steps = {
  ...USUAL_STEPS,
  [STATUS_ARRIVED]: { title: 'start_ride', next: STATUS_IN_PROGRESS },
}

/** The on-trip screen of a service that carries a rider. */
export function RideView({
  service,
  control,
  state,
  unnamedPlace,
  canBeSwiped,
  canBeOpenEnded,
  isEmptyAtZero,
  hasWayBack,
  counter,
  changes,
  rider,
  details,
}: Props) {
  const corner = useCorner()
  const isHalf = useIsHalf()
  // Until this flag of the trip slice is set, the status button stays disabled, whatever the
  // status and even when the state has loaded.
  const isArriving = useSelector(({ trip }: State) => !!trip.isArriving)

  const { trip, showProgress } = state
  // Used for the rider's row alone. The status button looks at `state.loading`, so waiting for the
  // rider's data does not keep the driver from going on.
  const loading = state.loading || state.isRiderAwaited
  const status = Number(trip.trip_status)
  // A missing status gives NaN, which finds no step. The button then has no title, and a press on
  // it does nothing.
  const step = STEPS[status]
  const isUnderWay = status === STATUS_IN_PROGRESS
  // An empty drop-off becomes undefined, and the header then gets no address, not even
  // `unnamedPlace`. An empty pickup stays an empty text, so there `unnamedPlace` still takes its
  // place.
  const address = isUnderWay ? trip.dropoff_location || undefined : trip.pickup_location
  // With `canBeOpenEnded`, a trip without a drop-off counts as having a stop on the way to the
  // pickup, but no longer once it is under way, when there is no place left to lead to.
  const hasStop = trip.dropoff_location || (canBeOpenEnded && !isUnderWay)
  const isNavigable = !unnamedPlace && trip.pickup_location && hasStop

  function onShareTrip(): void {
    const { id: tripId, user } = trip
    // The session is read at the press and not subscribed to. Before the trip has an id the press
    // does nothing.
    if (tripId) shareTrip({ session: store.getState().session, tripId, tripType: service.type, user })
  }

  return (
    <WayFrame
      title={isUnderWay ? Strings.DropoffTitle : Strings.pickupTitle}
      address={address === undefined ? undefined : (unnamedPlace ?? address)}
      onNavigation={isNavigable ? control.onNavigation : undefined}
      map={
        <JobMap
          pickup={{ latitude: trip.pickup_latitude, longitude: trip.pickup_longitude }}
          dropoff={{ latitude: trip.dropoff_latitude, longitude: trip.dropoff_longitude }}
          wayPoints={isUnderWay ? (trip.way_points ?? []) : []}
          path={state.path}
          myLocationPosition={hasWayBack ? (isUnderWay ? 'right' : 'left') : undefined}
          onRef={control.onMapRef}
        />
      }
      buttons={
        <>
          <WaitingJobs />
          <MapButton
            label={Strings.share_your_trip}
            icon={Images.ic_Share}
            style={corner('start', 1)}
            onPress={onShareTrip}
          />
          {status === STATUS_ARRIVED && (
            <View style={[styles.changes, isHalf && styles.beside]}>{changes}</View>
          )}
          {isUnderWay && <UnderWayButtons control={control} />}
        </>
      }
      duration={isUnderWay ? 500 : 700}
      summary={
        <TripSummary trip={trip} distance={state.distance} time={state.time} isEmptyAtZero={isEmptyAtZero} />
      }
      counter={counter}
      customer={
        <RiderRow
          trip={trip}
          loading={loading}
          userRatings={state.userRatings}
          userTripsCount={state.userTripsCount}
          {...rider}
        />
      }
      details={
        <TripDetails
          trip={trip}
          vehicleType={state.vehicleType}
          onCancelTrip={control.onCancelTrip}
          {...details}
        />
      }
    >
      <StatusButton
        canBeSwiped={canBeSwiped}
        title={step && Strings[step.title]}
        isLast={isUnderWay}
        disabled={state.loading || !isArriving}
        showProgress={showProgress}
        onPress={() => step && control.onUpdateStatus(step.next)}
      />
    </WayFrame>
  )
}

/**
 * The reversed directions put the first child at the bottom, or at the end side when `beside`
 * overrides the column. That is why `changes` are listed from the lowest upwards.
 */
const styles = StyleSheet.create({
  changes: { position: 'absolute', end: 16, bottom: 16, flexDirection: 'column-reverse', gap: 12 },
  beside: { flexDirection: 'row-reverse' },
})
