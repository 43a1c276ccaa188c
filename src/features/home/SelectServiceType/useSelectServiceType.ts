import { useEffect, useState } from 'react'
import { isId } from '#/base/ids'
import { store } from '#/core/store/store'
import { showOffline } from '#/live/channel/goOffline'
import { DriverVehicleApi, type OfferedVehicleType } from '#/net/clients/DriverVehicleApi'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'

/** The server matches requests by the types with which the driver went online, so a change takes him offline. */
function onlineAPI(): void {
  const { isOnline, user } = store.getState().session
  if (!isOnline) return
  DriverVehicleApi.makeDriverOnlineOffline({ status: 0, driver_id: user?.id ?? '' }, reply => {
    if (reply) showOffline()
  })
}

export function useSelectServiceType(serviceTypeId: string) {
  /** Nothing until the server has answered. */
  const [vehicleTypeList, setVehicleTypeList] = useState<OfferedVehicleType[]>()

  useEffect(() => {
    DriverVehicleApi.getDriverVehicleList(
      serviceTypeId,
      reply => {
        ProgressDialog.hide()
        setVehicleTypeList(
          reply?.vehicle_type_list?.filter(({ vehicle_type_id }) => isId(vehicle_type_id)) ?? [],
        )
      },
      () => setVehicleTypeList([]),
    )
  }, [serviceTypeId])

  function onToogleSwitch(index: number): void {
    const entry = vehicleTypeList?.[index]
    if (!entry) return
    const changed = vehicleTypeList.with(index, { ...entry, is_active: entry.is_active === 'Y' ? 'N' : 'Y' })
    const vehicle_type_ids = changed
      .filter(({ is_default, is_active }) => is_default === 'Y' || is_active === 'Y')
      .map(({ vehicle_type_id }) => vehicle_type_id)
      .join()
    setVehicleTypeList(changed)
    DriverVehicleApi.setDriverVehicleType({ vehicle_type_ids }, serviceTypeId, reply => {
      if (reply) onlineAPI()
    })
  }

  return { vehicleTypeList, onToogleSwitch }
}
