import { useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { useSelector } from 'react-redux'
import type { State } from '#/app/core/store/store'
import {
  STATUS_ACCEPTED,
  STATUS_ARRIVED,
  STATUS_ARRIVING,
  STATUS_COMPLETED,
  STATUS_IN_PROGRESS,
} from '#/config/codes/Constants'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { Images } from '#/config/look/Images'
import { Utils } from '#/config/resources/Utils'
import { FoldingPanel } from '#/features/jobs/OnTrip/FoldingPanel'
import { JobMap } from '#/features/jobs/OnTrip/JobMap'
import { StatusButton } from '#/features/jobs/OnTrip/StatusButton'
import { StopHeader } from '#/features/jobs/OnTrip/StopHeader'
import { TollMenu } from '#/features/jobs/OnTrip/TollMenu'
import { RiderRow } from '#/features/jobs/Ride/RiderRow'
import { TripDetails } from '#/features/jobs/Ride/TripDetails'
import { TripSummary } from '#/features/jobs/Ride/TripSummary'
import { type StringKey, Strings } from '#/strings/Strings'
import { MapButton } from '#/ui/buttons/MapButton'
import type { TripControl } from './createTripControl'
import type { OnTripState } from './onTripState'
import { onShareTrip } from './sideActions'
import { TripCounter } from './TripCounter'

type Props = { control: TripControl; state: OnTripState }

type Step = { title: StringKey; next: number }

const arrive: Step = { title: 'arrived', next: STATUS_ARRIVED }

/** What the main button does in each status. */
const STEPS: { readonly [status: number]: Step | undefined } = {
  [STATUS_ACCEPTED]: arrive,
  [STATUS_ARRIVING]: arrive,
  [STATUS_ARRIVED]: { title: 'start_ride', next: STATUS_IN_PROGRESS },
  [STATUS_IN_PROGRESS]: { title: 'btnCOMPLETE', next: STATUS_COMPLETED },
}

export function OnTripView({ control, state }: Props) {
  const [isUnfolded, setIsUnfolded] = useState(false)
  const isArriving = useSelector(({ trip }: State) => !!trip.isArriving)
  const config = useSelector(({ session }: State) => session.company_config?.trip_config)
  const isVerificationShown = useSelector(
    ({ session }: State) => session.company_config?.module_config.verified_user_enabled === 'Y',
  )

  const { trip, showProgress } = state
  const loading = state.loading || state.isRiderAwaited
  const status = Number(trip.trip_status)
  const step = STEPS[status]
  const isUnderWay = status === STATUS_IN_PROGRESS
  const isWaitShown = status === STATUS_ARRIVED || (isUnderWay && EditionConfig.waitingTimerEnabled)

  return (
    <>
      <StopHeader
        title={isUnderWay ? Strings.DropoffTitle : Strings.pickupTitle}
        address={isUnderWay ? trip.dropoff_location || undefined : trip.pickup_location}
        onNavigation={trip.pickup_location && trip.dropoff_location ? control.onNavigation : undefined}
      />
      <View style={styles.map}>
        <JobMap
          driver={control.cordinates}
          pickup={{ latitude: trip.pickup_latitude, longitude: trip.pickup_longitude }}
          dropoff={{ latitude: trip.dropoff_latitude, longitude: trip.dropoff_longitude }}
          wayPoints={isUnderWay ? (trip.way_points ?? []) : []}
          path={state.path}
          myLocationPosition={isUnderWay ? 'right' : 'left'}
          onRef={control.onMapRef}
        />
        {!isUnfolded && (
          <>
            <MapButton
              label={Strings.share_your_trip}
              icon={Images.ic_Share}
              style={styles.share}
              onPress={() => onShareTrip(trip)}
            />
            {isUnderWay && (
              <MapButton label="SOS" icon={Images.Ic_shield} style={styles.sos} onPress={control.onSos} />
            )}
            {isUnderWay && config?.tolls_enabled === 'Y' && (
              <TollMenu onView={control.onViewToll} onAdd={control.onOpenToll} />
            )}
          </>
        )}
      </View>
      <FoldingPanel
        isOpen={isUnfolded}
        onToggle={() => setIsUnfolded(!isUnfolded)}
        duration={isUnderWay ? 500 : 700}
        summary={<TripSummary trip={trip} distance={state.distance} time={state.time} />}
        counter={isWaitShown && <TripCounter status={status} onStartStop={control.startStopWaitingTimer} />}
        details={
          <TripDetails
            trip={trip}
            vehicleType={state.vehicleType}
            plus="+"
            onCancelTrip={control.onCancelTrip}
          />
        }
      >
        <RiderRow
          trip={trip}
          loading={loading}
          userRatings={state.userRatings}
          userTripsCount={EditionConfig.showTripCountOnTrip ? state.userTripsCount : undefined}
          runningFare={EditionConfig.onTripPricing ? state.pricingOnTrip?.amount : undefined}
          isVerificationShown={isVerificationShown}
          call={EditionConfig.engageServiceEnable ? Utils.callEnageOnTrip : undefined}
        />
        <StatusButton
          canBeSwiped
          title={step ? Strings[step.title] : ''}
          isLast={isUnderWay}
          disabled={loading || !isArriving}
          showProgress={showProgress}
          onPress={() => step && control.onUpdateStatus(step.next)}
        />
      </FoldingPanel>
    </>
  )
}

const styles = StyleSheet.create({
  map: { flex: 1 },
  share: { start: 16, bottom: 84 },
  sos: { start: 16, bottom: 16 },
})
