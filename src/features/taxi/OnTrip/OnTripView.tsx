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
import { FoldingPanel } from '#/features/jobs/OnTrip/FoldingPanel'
import { JobMap } from '#/features/jobs/OnTrip/JobMap'
import { MeterFareDialog } from '#/features/jobs/OnTrip/MeterFareDialog'
import { StatusButton } from '#/features/jobs/OnTrip/StatusButton'
import { StopHeader } from '#/features/jobs/OnTrip/StopHeader'
import { TollDialog } from '#/features/jobs/OnTrip/TollDialog'
import { TollMenu } from '#/features/jobs/OnTrip/TollMenu'
import { type StringKey, Strings } from '#/strings/Strings'
import { MapButton } from '#/ui/buttons/MapButton'
import { LinkLost } from '#/ui/LinkLost'
import { Covered } from '#/ui/screen/Covered'
import type { TripControl } from './createTripControl'
import type { OnTripState } from './onTripState'
import { RiderRow } from './RiderRow'
import { onShareTrip, openNavigationOptions, viewToll } from './sideActions'
import { TripCounter } from './TripCounter'
import { TripDetails } from './TripDetails'
import { TripSummary } from './TripSummary'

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
  const [isAddingToll, setIsAddingToll] = useState(false)
  const isArriving = useSelector(({ trip }: State) => !!trip.isArriving)
  const config = useSelector(({ session }: State) => session.company_config?.trip_config)

  const { trip, loading, showProgress } = state
  const status = Number(trip.trip_status)
  const step = STEPS[status]
  const isUnderWay = status === STATUS_IN_PROGRESS
  const isWaitShown = status === STATUS_ARRIVED || (isUnderWay && EditionConfig.waitingTimerEnabled)

  return (
    <View style={styles.fill}>
      <Covered isCovered={state.showGrayOutView} style={styles.fill}>
        <StopHeader
          title={isUnderWay ? Strings.DropoffTitle : Strings.pickupTitle}
          address={isUnderWay ? trip.dropoff_location || undefined : trip.pickup_location}
          onNavigation={
            trip.pickup_location && trip.dropoff_location ? () => openNavigationOptions(trip) : undefined
          }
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
                <TollMenu onView={() => viewToll(trip)} onAdd={() => setIsAddingToll(true)} />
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
              hidePrice={config?.display_ongoing_trip_fare === 'N'}
              onCancelTrip={control.onCancelTrip}
            />
          }
        >
          <RiderRow {...state} />
          <StatusButton
            canBeSwiped
            title={step ? Strings[step.title] : ''}
            isLast={isUnderWay}
            disabled={loading || !isArriving}
            showProgress={showProgress}
            onPress={() => step && control.onUpdateStatus(step.next)}
          />
        </FoldingPanel>
      </Covered>
      {state.showGrayOutView && <LinkLost onRetry={control.onRetry} />}
      <TollDialog
        visible={isAddingToll}
        amount={state.tolls}
        onChange={control.onChangeToll}
        onAdd={control.onAddToll}
        onClose={() => setIsAddingToll(false)}
      />
      <MeterFareDialog visible={state.showMeterPopup} onClose={control.onAddMeterFare} />
    </View>
  )
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  map: { flex: 1 },
  share: { start: 16, bottom: 84 },
  sos: { start: 16, bottom: 16 },
})
