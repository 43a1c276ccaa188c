import type { ComponentType } from 'react'
import {
  TRIP_TYPE_CARGO,
  TRIP_TYPE_FOOD_DELIVERY,
  TRIP_TYPE_NORMAL,
  TRIP_TYPE_PARCEL_DELIVERY,
  TRIP_TYPE_RENTAL,
} from '#/config/codes/Constants'
import { type ByService, rowOf } from '#/config/codes/services'
import { CargoHomePanel } from '#/features/cargo/CargoHomeUI'
import { FoodCurrentOrder } from '#/features/food/FoodHome/FoodCurrentOrder'
import { TaxiHome } from '#/features/home/TaxiHome/TaxiHome'
import { ParcelHomePanel } from '#/features/parcel/ParcelHome/ParcelHomeUI'
import { RentalHomePanel } from '#/features/rental/RentalHome/RentalHomeUI'
import type { SelectedService } from './useOnlineHome'

const panels: ByService<ComponentType<SelectedService>> = {
  [TRIP_TYPE_NORMAL]: TaxiHome,
  [TRIP_TYPE_RENTAL]: RentalHomePanel,
  [TRIP_TYPE_FOOD_DELIVERY]: FoodCurrentOrder,
  [TRIP_TYPE_PARCEL_DELIVERY]: ParcelHomePanel,
  [TRIP_TYPE_CARGO]: CargoHomePanel,
}

/**
 * The panel of the chosen service. If the same service is chosen again, it stays as it is; for another service a new
 * panel opens.
 */
export function ServicePanel(service: SelectedService) {
  // Services without a panel of their own get the map of the taxis.
  const Panel = rowOf(panels, service.id) ?? TaxiHome
  return <Panel key={service.id} {...service} />
}
