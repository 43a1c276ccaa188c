import {
  TRIP_TYPE_CARGO,
  TRIP_TYPE_FOOD_DELIVERY,
  TRIP_TYPE_NORMAL,
  TRIP_TYPE_PARCEL_DELIVERY,
  TRIP_TYPE_RENTAL,
} from '#/config/codes/Constants'
import type { CompanyConfig } from '#/config/company/CompanyConfig'

/** The company's switch for each service. */
export const serviceFlags: readonly (readonly [
  service: number,
  flag: keyof CompanyConfig['module_config'],
])[] = [
  [TRIP_TYPE_NORMAL, 'taxi_enabled'],
  [TRIP_TYPE_RENTAL, 'rental_enabled'],
  [TRIP_TYPE_PARCEL_DELIVERY, 'parcel_delivery_enabled'],
  [TRIP_TYPE_CARGO, 'cargo_delivery_enabled'],
  [TRIP_TYPE_FOOD_DELIVERY, 'food_delivery_enabled'],
]
