import { useCallback, useState } from 'react'
import { isId, isSameId } from '#/base/ids'
import { setSessionField, store } from '#/core/store/store'
import { showOffline, takeOffline } from '#/live/channel/goOffline'
import { DriverVehicleApi, type OfferedVehicleType, offeredTypes } from '#/net/clients/DriverVehicleApi'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { useLoaded } from '#/ui/screen/useLoaded'

/**
 * Takes the driver offline after a change: the server offers requests by the vehicle types with which he went online.
 */
function onlineAPI(): void {
  const { isOnline, user } = store.getState().session
  const leave = () =>
    DriverVehicleApi.makeDriverOnlineOffline({ status: 0, driver_id: user?.id ?? '' }, showOffline)
  if (isOnline) takeOffline({ isKept: true, leave })
}

/** The list of open trips asks by these types. The home loads them only when it opens anew. */
function keepOfferedTypes(serviceTypeId: string, active_vehicle_type_id: string): void {
  const services = store
    .getState()
    .session.activeServices?.map(service =>
      isSameId(service.service_type_id, serviceTypeId) ? { ...service, active_vehicle_type_id } : service,
    )
  store.dispatch(setSessionField('activeServices', services))
}

export function useSelectServiceType(serviceTypeId: string) {
  const loaded = useLoaded<OfferedVehicleType[]>(
    useCallback(
      (onSuccess, onError) =>
        DriverVehicleApi.getDriverVehicleList(
          serviceTypeId,
          reply => {
            ProgressDialog.hide()
            onSuccess(reply?.vehicle_type_list?.filter(({ vehicle_type_id }) => isId(vehicle_type_id)) ?? [])
          },
          onError,
        ),
      [serviceTypeId],
    ),
  )
  const [switched, setSwitched] = useState<OfferedVehicleType[]>()
  const vehicleTypeList = switched ?? loaded.data ?? []

  function onToogleSwitch(index: number): void {
    const entry = vehicleTypeList[index]
    if (!entry) return
    const changed = vehicleTypeList.with(index, { ...entry, is_active: entry.is_active === 'Y' ? 'N' : 'Y' })
    const vehicle_type_ids = offeredTypes(changed)
    setSwitched(changed)
    let hasFailed = false
    DriverVehicleApi.setDriverVehicleType(
      { vehicle_type_ids },
      serviceTypeId,
      () => {
        keepOfferedTypes(serviceTypeId, vehicle_type_ids)
        onlineAPI()
        // The driver has read that it failed, and it has gone through all the same.
        if (!hasFailed) return
        setSwitched(undefined)
        loaded.reload()
      },
      () => {
        hasFailed = true
        setSwitched(vehicleTypeList)
      },
    )
  }

  return { loaded, vehicleTypeList, onToogleSwitch }
}
