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

/** Stays as it is when its service is chosen again; another service's panel opens anew. */
export function ServicePanel(service: SelectedService) {
  // Other kinds of trips share the taxis' map.
  const Panel = rowOf(panels, service.id) ?? TaxiHome
  return <Panel key={service.id} {...service} />
}
