import { TRIP_TYPE_NORMAL } from '#/config/codes/Constants'
import { rowOf, SERVICES, serviceFacts } from '#/config/codes/services'
import type { Numeric } from '#/config/codes/TripPricing'
import type { CompanyConfig } from '#/config/company/CompanyConfig'
import { store } from '#/core/store/store'
import { serverTime } from '#/platform/phoneClock'
import { Strings } from '#/strings/Strings'

/** Whether the company has switched a service off. If the configuration says nothing about it, it is on. */
export function isSwitchedOff(service: number, config: CompanyConfig | undefined): boolean {
  const facts = rowOf(serviceFacts, service)
  return !!facts && config?.module_config[facts.flag] === 'N'
}

/** The name of a service. Empty for trip types that belong to no service. */
export function serviceNameOf(service: number | undefined): string {
  const facts = rowOf(serviceFacts, service)
  return facts ? Strings[facts.name] : ''
}

/**
 * The driver's services: those that he may offer. If they are not known yet, those for which he is online, or else the
 * company's.
 */
export function getDriverServiceTypes(): number[] {
  const { activeServices, HomeArray, company_config } = store.getState().session
  const own = activeServices?.length ? activeServices : HomeArray
  if (own.length > 0) return own.map(({ service_type_id }) => service_type_id)
  return SERVICES.filter(service => {
    const setting = company_config?.module_config[serviceFacts[service].flag]
    return service === TRIP_TYPE_NORMAL ? setting !== 'N' : setting === 'Y'
  })
}

/** Whether the driver's subscription for a service is over. `end_date` is in Unix seconds, or -1 if it never ends. */
export const hasPlanEnded = ({ end_date }: { end_date?: Numeric }): boolean =>
  Number(end_date) !== -1 && Number(end_date) * 1000 < serverTime()
