import { isSameId } from '#/base/ids'
import type { TripRecord } from '#/core/records/taxi'
import { DriverVehicleApi, type OfferedVehicleType } from '#/net/clients/DriverVehicleApi'
import { formatAmount } from '#/rules/amounts'
import { Strings } from '#/strings/Strings'
import { SingleSelectSheet } from '#/ui/choices/SingleSelectSheet'
import { BottomAlertDialog } from '#/ui/dialogs/BottomAlertDialog'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import type { Proposal } from './createProposal'

export type PricedVehicleType = OfferedVehicleType & { totalFare: number }

/** Asks for the vehicle types that the driver uses for a service. The spinner goes on, because another call follows. */
export function askOwnVehicleTypes(tripType: number, onTypes: (types: OfferedVehicleType[]) => void): void {
  DriverVehicleApi.getDriverVehicleList(tripType, reply =>
    onTypes(
      (reply?.vehicle_type_list ?? []).filter(
        ({ vehicle_type_id, is_default, is_active }) =>
          vehicle_type_id && (is_default === 'Y' || is_active === 'Y'),
      ),
    ),
  )
}

/** Lets the driver choose among vehicle types by price. `onOther` is called if he does not choose the trip's own. */
export function chooseVehicleType<Priced extends PricedVehicleType>(
  trip: TripRecord,
  proposal: Proposal,
  types: readonly Priced[],
  onOther: (type: Priced) => void,
) {
  if (types.length === 0) return ProgressDialog.hide()
  const rows = types.map(type => ({
    ...type,
    newTitle: `${type.title} (${formatAmount(type.totalFare)})`,
  }))
  const isOwn = (type: Priced) => isSameId(type.vehicle_type_id, trip.vehicle_type_id)
  proposal.choose(
    <SingleSelectSheet
      title={Strings.select_vehicle_type}
      data={rows}
      keyName="vehicle_type_id"
      value="newTitle"
      preSelectedItem={rows.find(isOwn)}
      onSubmitClick={type => {
        BottomAlertDialog.hide()
        if (!isOwn(type)) onOther(type)
      }}
    />,
  )
}
