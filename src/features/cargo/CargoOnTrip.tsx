/*
 * Shows a cargo job under way, by joining a control and a view through `onTripScreen`. The control
 * is the shared delivery control with an `onBack` of its own. The view gets the back action only
 * while leaving is allowed, and `onBack` tests the same rule again when it is called.
 */
import { useSelector } from 'react-redux'
import { STATUS_ARRIVED, STATUS_IN_PROGRESS } from '#/config/codes/Constants'
import { Images } from '#/config/look/Images'
import type { RouteParams } from '#/core/navigation/RouteParams'
import type { CargoRecord } from '#/core/records/cargo'
import { createDeliveryControl } from '#/jobs/Delivery/createDeliveryControl'
import { DeliveryOnTripView } from '#/jobs/Delivery/DeliveryOnTripView'
import { EstimateRow } from '#/jobs/Delivery/DeliveryPieces'
import type { JobControl } from '#/jobs/OnTrip/createJobControl'
import { InfoRow } from '#/jobs/OnTrip/InfoRow'
import type { JobState } from '#/jobs/OnTrip/jobState'
import { onTripScreen } from '#/jobs/OnTrip/onTripScreen'
import type { Steps } from '#/jobs/OnTrip/StatusButton'
import { jobNumber } from '#/rules/tripTexts'
import { Strings } from '#/strings/Strings'
import { leaveForList, mayLeave } from './cargoList'
import { cargoService } from './cargoService'

const STEPS: Steps = { [STATUS_ARRIVED]: { title: 'cargoReceived', next: STATUS_IN_PROGRESS } }

type Props = { control: JobControl & { onBack(): boolean }; state: JobState<CargoRecord> }

function CargoOnTripView({ control, state }: Props) {
  const { trip } = state
  // `mayLeave` compares this job with the others in hand by id, so the control's id is put over
  // the one in the record. The selector yields a boolean, so the view is drawn again for it only
  // when the answer changes.
  const canLeave = useSelector(() => mayLeave({ ...trip, id: control.id })) && !state.showProgress
  return (
    <DeliveryOnTripView
      control={control}
      state={state}
      status={Number(trip.cargo_status)}
      steps={STEPS}
      onBack={canLeave ? control.onBack : undefined}
      texts={{ onTheWay: Strings.WaytoCargo, waiting: Strings.WaitingforCargo }}
    >
      <EstimateRow job={trip} cashLabel={Strings.Cash} />
      <InfoRow icon={Images.ic_new_trip_icon} label={Strings.TRIPID} value={jobNumber(trip.cargo_number)} />
      <InfoRow
        icon={Images.ic_Parcel}
        label={Strings.package}
        value={`#${trip.package_details?.package_type ?? ''}`}
      />
    </DeliveryOnTripView>
  )
}

function createCargoControl(params: RouteParams['CargoOnTrip']) {
  const { screen, control } = createDeliveryControl<CargoRecord>(cargoService, params?.trip, {
    proof: { kind: 'cargo', isSingle: true },
  })
  function onBack(): boolean {
    const job = { ...screen.read().trip, id: control.id }
    // `false` tells the caller that nothing was done here.
    if (!mayLeave(job)) return false
    // While a step is being sent, the driver stays here: with its new status the load would vanish from the list of
    // bookings, and he would not find it.
    if (!screen.read().showProgress) leaveForList(job)
    // The answer is also `true` while a step is being sent: the call counts as handled although
    // the driver stays.
    return true
  }
  // `onBack` comes after the spread, so it wins over an entry of that name in the shared control.
  return { screen, control: { ...control, onBack } }
}

/** A cargo job from the driver's acceptance to its delivery. */
export const CargoOnTrip = onTripScreen(createCargoControl, CargoOnTripView)
