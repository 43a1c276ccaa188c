import { STATUS_ARRIVED, STATUS_IN_PROGRESS } from '#/config/codes/Constants'
import { Images } from '#/config/look/Images'
import type { RouteParams } from '#/core/navigation/RouteParams'
import type { CargoRecord } from '#/core/records/cargo'
import { createDeliveryControl } from '#/jobs/Delivery/createDeliveryControl'
import { DeliveryOnTripView, type DeliverySteps } from '#/jobs/Delivery/DeliveryOnTripView'
import { EstimateRow } from '#/jobs/Delivery/DeliveryPieces'
import type { JobControl } from '#/jobs/OnTrip/createJobControl'
import { InfoRow } from '#/jobs/OnTrip/InfoRow'
import type { JobState } from '#/jobs/OnTrip/jobState'
import { onTripScreen } from '#/jobs/OnTrip/onTripScreen'
import { jobNumber } from '#/rules/tripTexts'
import { Strings } from '#/strings/Strings'
import { cargoService } from './cargoService'

const STEPS: DeliverySteps = { [STATUS_ARRIVED]: { title: 'cargoReceived', next: STATUS_IN_PROGRESS } }

function CargoOnTripView({ control, state }: { control: JobControl; state: JobState<CargoRecord> }) {
  const { trip } = state
  return (
    <DeliveryOnTripView
      control={control}
      state={state}
      status={Number(trip.cargo_status)}
      steps={STEPS}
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

const createCargoControl = (params: RouteParams['CargoOnTrip']) =>
  createDeliveryControl<CargoRecord>(cargoService, params?.trip, {
    proof: { kind: 'cargo', isSingle: true },
  })

/** A cargo job from the driver's acceptance to its delivery. */
export const CargoOnTrip = onTripScreen(createCargoControl, CargoOnTripView)
