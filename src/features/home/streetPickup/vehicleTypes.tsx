/*
 * Gets the driver from a street pickup to a vehicle type: one function loads and filters his
 * types, the other shows a list of types in a bottom dialog and hands the picked one to its
 * callback. They share no state; the list reaches the second only as an argument.
 */
import { type Id, isSameId } from '#/base/ids'
import { TRIP_TYPE_NORMAL } from '#/config/codes/Constants'
import { EditionConfig } from '#/config/edition/EditionConfig'
import type { StreetVehicleType } from '#/core/navigation/params/home'
import { DashboardApi } from '#/net/clients/DashboardApi'
import { Strings } from '#/strings/Strings'
import { SingleSelectSheet } from '#/ui/choices/SingleSelectSheet'
import { BottomAlertDialog } from '#/ui/dialogs/BottomAlertDialog'

/**
 * Loads the vehicle types with which the driver can take passengers from the street. Returns nothing if the reply has
 * no data. The spinner stays up afterwards, unless the call fails.
 */
export function getStreetVehicleTypes(
  onSuccess: (types: StreetVehicleType[] | undefined) => void,
  onError?: (errorCode?: number) => void,
): void {
  // A type passes only with an id other than 0 and is_active 'Y', and it must also be the default
  // one unless the edition lets drivers select. If none passes, onSuccess gets an empty array;
  // undefined means that there was no list to filter.
  DashboardApi.getDriverVehicleList(
    TRIP_TYPE_NORMAL,
    reply =>
      onSuccess(
        reply?.vehicle_type_list?.filter(
          ({ vehicle_type_id, is_active, is_default }) =>
            vehicle_type_id &&
            !isSameId(vehicle_type_id, 0) &&
            is_active === 'Y' &&
            (EditionConfig.vehicleTypeSelectionForStreetPickUp || is_default === 'Y'),
        ),
      ),
    onError,
  )
}

export function chooseVehicleType(
  types: readonly StreetVehicleType[],
  markedId: Id | undefined,
  onChosen: (type: StreetVehicleType) => void,
): void {
  BottomAlertDialog.show({
    title: Strings.select_vehicle_type,
    cancelable: true,
    extraView: (
      <SingleSelectSheet
        title={Strings.select_vehicle_type}
        data={types}
        keyName="vehicle_type_id"
        value="title"
        preSelectedItem={types.find(({ vehicle_type_id }) => isSameId(vehicle_type_id, markedId))}
        onSubmitClick={type => {
          // The dialog goes first, so that this hide cannot close one that onChosen opens.
          BottomAlertDialog.hide()
          onChosen(type)
        }}
      />
    ),
  })
}
