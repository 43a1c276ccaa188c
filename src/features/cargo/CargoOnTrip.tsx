import type { RouteParams } from '#/app/core/navigation/RouteParams'
import type { CargoRecord } from '#/app/core/records/cargo'
import { STATUS_ARRIVED, STATUS_IN_PROGRESS } from '#/config/codes/Constants'
import { Images } from '#/config/look/Images'
import { createDeliveryControl } from '#/features/jobs/Delivery/createDeliveryControl'
import { DeliveryOnTripView, type DeliverySteps } from '#/features/jobs/Delivery/DeliveryOnTripView'
import { EstimateRow } from '#/features/jobs/Delivery/DeliveryPieces'
import type { JobControl } from '#/features/jobs/OnTrip/createJobControl'
import { InfoRow } from '#/features/jobs/OnTrip/InfoRow'
import type { JobState } from '#/features/jobs/OnTrip/jobState'
import { onTripScreen } from '#/features/jobs/OnTrip/onTripScreen'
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
      <InfoRow icon={Images.ic_new_trip_icon} label={Strings.TRIPID} value={`#${trip.cargo_number ?? ''}`} />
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
    proof: { kind: 'cargo', isPhotoOnly: true },
  })

/** A cargo job from the driver's acceptance to its delivery. */
export const CargoOnTrip = onTripScreen(createCargoControl, CargoOnTripView)
