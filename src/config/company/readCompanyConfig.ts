import type { Numeric } from '#/config/codes/TripPricing'
import type { CompanyConfig } from './CompanyConfig'
import { applyRules, type Settings } from './ConfigRules'
import { getDefautDriverConfig } from './getDefautDriverConfig'
import { ModuleConfigKeys } from './ModuleConfigKeys'
import { ServiceConfigKeys } from './ServiceConfigKeys'

export type ServiceEntry = { service_id: Numeric; config?: Settings }
export type ModuleEntry = { module_key: string; config?: Settings }

const listed = <Entry>(entries: Entry[] | undefined): Entry[] => (Array.isArray(entries) ? entries : [])

/**
 * Makes the company's configuration from the server's lists of services and modules. If several entries set the same
 * field, the last one counts.
 */
export function readCompanyConfig(services?: ServiceEntry[], modules?: ModuleEntry[]): CompanyConfig {
  const company = getDefautDriverConfig()
  for (const { service_id, config } of listed(services))
    applyRules(company, ServiceConfigKeys[Number(service_id)], config ?? {})
  for (const { module_key, config } of listed(modules))
    applyRules(company, ModuleConfigKeys[module_key], config ?? {})
  return company
}
