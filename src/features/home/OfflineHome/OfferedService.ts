import {
  TRIP_TYPE_CARGO,
  TRIP_TYPE_FOOD_DELIVERY,
  TRIP_TYPE_NORMAL,
  TRIP_TYPE_PARCEL_DELIVERY,
  TRIP_TYPE_RENTAL,
  TRIP_TYPE_SERVICES,
} from '#/config/codes/Constants'
import type { CompanyConfig } from '#/config/company/CompanyConfig'
import type { DriverService } from '#/core/records/driver'
import { serviceFlags } from '#/rules/driverServices'
import type { ServiceEligibilityError } from './ServiceEligibilityError'

/** A service of the driver as the offline home shows it. */
export type OfferedService = DriverService & {
  /** The driver wants to work it. */
  isSelected: boolean
  /** What its last check found. */
  errors: ServiceEligibilityError[]
  /** A check is under way. */
  isLoading: boolean
  order: number
}

/** In the order in which they are shown. */
const SHOWN: readonly number[] = [
  TRIP_TYPE_NORMAL,
  TRIP_TYPE_PARCEL_DELIVERY,
  TRIP_TYPE_FOOD_DELIVERY,
  TRIP_TYPE_RENTAL,
  TRIP_TYPE_CARGO,
]

const placeOf = (service: number) => (SHOWN.includes(service) ? SHOWN.indexOf(service) : SHOWN.length)

/** The driver's services without those that his company has switched off, none chosen yet. */
export function toOfferedServices(received: DriverService[], config?: CompanyConfig): OfferedService[] {
  const isOff = (service: number) =>
    serviceFlags.some(([code, flag]) => code === service && config?.module_config[flag] === 'N')
  return received
    .map(service => ({ ...service, service_type_id: Number(service.service_type_id) }))
    .filter(({ service_type_id: service }) => service !== TRIP_TYPE_SERVICES && !isOff(service))
    .map(service => ({
      ...service,
      isSelected: false,
      errors: [],
      isLoading: false,
      order: placeOf(service.service_type_id),
    }))
    .sort((one, other) => one.order - other.order)
}
