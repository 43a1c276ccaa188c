/*
 * Renders a running parcel job from the state it is given and sends the driver's choices back
 * through the control. The parcel's status selects the entry in the step table and decides whether
 * the buttons for replacing and returning are offered. Pressing one of them only asks the control
 * for a new status; the view changes when a new state comes in. The only state kept here is
 * whether the size panel is open.
 */
import { useState } from 'react'
import { useSelector } from 'react-redux'
import {
  PARCEL_STATUS_REPLACE,
  PARCEL_STATUS_RETURN,
  STATUS_ARRIVED,
  STATUS_COMPLETED,
  STATUS_IN_PROGRESS,
} from '#/config/codes/Constants'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { Colors } from '#/config/look/Colors'
import { Images } from '#/config/look/Images'
import type { ParcelRecord } from '#/core/records/parcel'
import type { State } from '#/core/store/store'
import { hasSize, PackageSize, SenderNotes, SizeButton } from '#/features/parcel/ParcelPieces'
import { DeliveryOnTripView } from '#/jobs/Delivery/DeliveryOnTripView'
import { EstimateRow } from '#/jobs/Delivery/DeliveryPieces'
import { ButtonPair } from '#/jobs/OnTrip/ButtonPair'
import type { JobControl } from '#/jobs/OnTrip/createJobControl'
import { InfoRow } from '#/jobs/OnTrip/InfoRow'
import type { JobState } from '#/jobs/OnTrip/jobState'
import type { Steps } from '#/jobs/OnTrip/StatusButton'
import { jobNumber } from '#/rules/tripTexts'
import { Strings } from '#/strings/Strings'

/**
 * Keyed by the parcel's current status, with the status that the button leads to. A replacement
 * goes back to STATUS_IN_PROGRESS, so the new parcel is delivered like the first, whereas a return
 * leads straight to STATUS_COMPLETED.
 */
const STEPS: Steps = {
  [STATUS_ARRIVED]: { title: 'ParcelReceived', next: STATUS_IN_PROGRESS },
  [PARCEL_STATUS_REPLACE]: { title: 'ParcelReplaced', next: STATUS_IN_PROGRESS },
  [PARCEL_STATUS_RETURN]: { title: 'btnCompleteReturn', next: STATUS_COMPLETED },
}

/** Whether the driver may take the parcel back to its sender, which he can do only once. */
const mayGoBack = ({ parcel_status, parcel_returned, parcel_replaced }: ParcelRecord) =>
  EditionConfig.parcelReturnEnable &&
  Number(parcel_status) === STATUS_IN_PROGRESS &&
  (parcel_returned === undefined || parcel_replaced === undefined)

export function ParcelOnTripView({ control, state }: { control: JobControl; state: JobState<ParcelRecord> }) {
  // Closed at first, and forgotten when the view unmounts. The panel below also checks hasSize, so
  // it disappears if the details lose their measurements, even while this is true.
  const [showsSize, setShowsSize] = useState(false)
  const isArriving = useSelector(({ trip }: State) => !!trip.isArriving)
  // The way back is offered while parcel_returned or parcel_replaced is undefined. noteWayBack in
  // ParcelOnTrip sets both at once, one true and one false, so as long as the record keeps them,
  // the buttons stay hidden after a replacement has brought the status back to STATUS_IN_PROGRESS.
  const { trip } = state
  const details = trip.package_details
  return (
    <DeliveryOnTripView
      control={control}
      state={state}
      status={Number(trip.parcel_status)}
      steps={STEPS}
      texts={{ onTheWay: Strings.WaytoParcel, waiting: Strings.WaitingforParcel }}
      disableButton={!isArriving}
      color={Colors.Defaultblack}
      actions={
        mayGoBack(trip) && (
          <ButtonPair
            buttons={[
              { title: Strings.btnReplace, onPress: () => control.onUpdateStatus(PARCEL_STATUS_REPLACE) },
              { title: Strings.btnReturn, onPress: () => control.onUpdateStatus(PARCEL_STATUS_RETURN) },
            ]}
          />
        )
      }
    >
      <SenderNotes notes={trip.notes} />
      <EstimateRow job={trip} />
      <InfoRow
        icon={Images.ic_new_trip_icon}
        label={Strings.parcelId}
        value={jobNumber(trip.parcel_number)}
      />
      <InfoRow
        icon={Images.ic_Parcel}
        label={Strings.packageType}
        value={details?.package_type ?? ''}
        action={
          hasSize(details) && <SizeButton isOpen={showsSize} onPress={() => setShowsSize(!showsSize)} />
        }
      />
      {showsSize && hasSize(details) && <PackageSize details={details} />}
    </DeliveryOnTripView>
  )
}
