import {
  TRIP_TYPE_CARGO,
  TRIP_TYPE_FOOD_DELIVERY,
  TRIP_TYPE_NORMAL,
  TRIP_TYPE_PARCEL_DELIVERY,
  TRIP_TYPE_RENTAL,
} from '#/config/codes/Constants'
import type { CompanyConfig } from '#/config/company/CompanyConfig'
import { store } from '#/core/store/store'
import { getTripsValidation } from './tripTexts'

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

/** What a service is called. Some kinds of trips are no service of their own, and have no name here. */
export const serviceNameOf = (service: number | undefined): string =>
  serviceFlags.some(([known]) => known === service) ? getTripsValidation(String(service)) : ''

/** The driver's services: those that he may work, else those that he is online for, else the company's. */
export function getDriverServiceTypes(): number[] {
  const { activeServices, HomeArray, company_config } = store.getState().session
  const own = activeServices?.length ? activeServices : HomeArray
  if (own.length > 0) return own.map(({ service_type_id }) => service_type_id)
  return serviceFlags
    .filter(([service, flag]) => {
      const setting = company_config?.module_config[flag]
      return service === TRIP_TYPE_NORMAL ? setting !== 'N' : setting === 'Y'
    })
    .map(([service]) => service)
}
