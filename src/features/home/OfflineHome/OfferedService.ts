import { TRIP_TYPE_SERVICES } from '#/config/codes/Constants'
import { rowOf, SERVICES, serviceFacts } from '#/config/codes/services'
import type { CompanyConfig } from '#/config/company/CompanyConfig'
import type { DriverService } from '#/core/records/driver'
import { isSwitchedOff } from '#/rules/driverServices'
import type { ServiceEligibilityError } from './ServiceEligibilityError'

/** One of the driver's services, as the offline home shows it. */
export type OfferedService = DriverService & {
  /** The driver has chosen this service. */
  isSelected: boolean
  /** The reasons that the last check found against it. */
  errors: ServiceEligibilityError[]
  /** A check is under way. */
  isLoading: boolean
  order: number
}

/** The driver's services without those that his company has switched off. None is chosen yet. */
export function toOfferedServices(received: DriverService[], config?: CompanyConfig): OfferedService[] {
  return received
    .map(service => ({ ...service, service_type_id: Number(service.service_type_id) }))
    .filter(
      ({ service_type_id: service }) => service !== TRIP_TYPE_SERVICES && !isSwitchedOff(service, config),
    )
    .map(service => ({
      ...service,
      isSelected: false,
      errors: [],
      isLoading: false,
      order: rowOf(serviceFacts, service.service_type_id)?.place ?? SERVICES.length,
    }))
    .sort((one, other) => one.order - other.order)
}
