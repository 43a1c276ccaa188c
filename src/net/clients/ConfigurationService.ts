import { BuildSettings, RunSettings } from '#/base/BuildSettings'
import { type Id, isSameId } from '#/base/ids'
import { NO_DATA_FOUND } from '#/config/codes/Constants'
import type { CompanyConfig } from '#/config/company/CompanyConfig'
import { type ModuleEntry, readCompanyConfig, type ServiceEntry } from '#/config/company/readCompanyConfig'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { getCountryList } from '#/config/look/countries'
import type { OperationRegions, SessionRecord } from '#/core/store/SessionRecord'
import { setSessionField, store } from '#/core/store/store'
import { ApiEndpoints } from '#/net/request/ApiEndpoints'
import type { OnApiError } from '#/net/request/judge'
import { lookUp } from '#/net/request/lookUp'
import { data, everything, operation } from '#/net/request/operation'
import type { LanguageRecord } from '#/strings/StringTable'
import { companyId, readCorners } from './fields'

type Region = OperationRegions['geofences'][number]

/** A region as the server sends it. */
type RegionEntry = {
  /** The corners of the area: "latitude,longitude|latitude,longitude". */
  geofence?: string
  company_uuid: string
  company_id: Id
  currency: string
  type: Id
  /** One id, several separated by commas, or a list of them. */
  service_type_ids?: Id | Id[]
}

const get = { method: 'get', baseUrl: ApiEndpoints.BASE_URL_BASE, failure: everything } as const

const askServices = operation({
  ...get,
  endPoint: ApiEndpoints.API_LOAD_SERVICE_CONFIG,
  send: () => ({ timestamp: 0 }),
  answer: data<{ active_services?: ServiceEntry[] } | undefined>,
})

const askModules = operation({
  ...get,
  endPoint: ApiEndpoints.API_LOAD_MODULE_CONFIG,
  send: () => ({ timestamp: 0 }),
  answer: data<{ active_services?: ModuleEntry[] } | undefined>,
})

const askRegions = operation({
  ...get,
  endPoint: ApiEndpoints.API_COMPANY_REGION,
  send: () => ({ company_id: BuildSettings.COMPANY_ID, timestamp: 0 }),
  answer: data<{ last_updated?: Id; geofence?: RegionEntry[] } | undefined>,
})

const askCurrency = operation({
  ...get,
  endPoint: ApiEndpoints.API_COMPANY_CURRENCY,
  send: (company_id: Id) => ({ company_id }),
  answer: data<{ currency?: SessionRecord['secondary_company_currency'] } | undefined>,
})

const readRegion = ({ geofence, service_type_ids, company_id, ...entry }: RegionEntry): Region => ({
  geoData: readCorners(geofence),
  service_type_ids: String(service_type_ids ?? ''),
  company: { company_uuid: entry.company_uuid, id: company_id, currency: entry.currency, type: entry.type },
})

/**
 * The country's two letters. If the edition names no country, it is that of the network address from which the phone
 * calls.
 */
async function findCountryCode(): Promise<string | undefined> {
  if (EditionConfig.defaultCountryCode) return EditionConfig.defaultCountryCode
  return (await lookUp<{ countryCode?: string }>(RunSettings.IP_LOCATION_URL, '/json')).countryCode
}

/**
 * Fetches the company's settings. The caller gets the configuration and the languages. All else goes into the session.
 */
export const ConfigurationService = {
  /** Succeeds only if both lists have come. */
  loadSerivceConfiguration(onSuccess?: (config: CompanyConfig) => void, onFailure?: OnApiError): void {
    askServices(services => {
      ConfigurationService.getDefaultCountry()
      askModules(
        modules => onSuccess?.(readCompanyConfig(services?.active_services, modules?.active_services)),
        onFailure,
      )
    }, onFailure)
  },

  /** Chooses the country whose dialling code the forms start with. If the look-up fails, the earlier choice stays. */
  async getDefaultCountry(): Promise<void> {
    try {
      const code = await findCountryCode()
      const country = getCountryList().find(({ shortName }) => shortName === code)
      store.dispatch(setSessionField('default_country', country))
    } catch (error) {
      console.log('Default country', error)
    }
  },

  getLanguages: operation({
    ...get,
    endPoint: ApiEndpoints.API_COMPANY_LANGUAGES,
    send: () => ({ company_id: companyId(), user_type: 1 }),
    answer: ({ language_list }: { language_list: LanguageRecord[] }) => {
      ConfigurationService.getDefaultCountry()
      return language_list
    },
  }),

  /** The areas in which the company works. The first argument has no effect: it is always the build's company. */
  getRegion(_companyId?: Id, onFailure?: OnApiError, onSuccess?: () => void): void {
    askRegions(reply => {
      const { last_updated, geofence } = reply ?? {}
      const regions = Array.isArray(geofence) ? geofence.map(readRegion) : []
      const geofences = regions.filter(({ geoData }) => geoData.length > 0)
      if (geofences.length > 0)
        store.dispatch(setSessionField('opearation_region', { last_updated, geofences }))
      onSuccess?.()
    }, onFailure)
  },

  /** By the time of the answer the driver may belong to another company. Its prices must not use this one's rate. */
  getCompanyCurrency(onSuccess?: () => void, onFailure?: OnApiError): void {
    const company_id = companyId()
    function keep(currency?: SessionRecord['secondary_company_currency']): void {
      if (isSameId(company_id, companyId()))
        store.dispatch(setSessionField('secondary_company_currency', currency || undefined))
      onSuccess?.()
    }
    askCurrency(
      company_id,
      reply => keep(reply?.currency),
      (message, errorCode, isUnderMaintenance) => {
        // That is how the server says that the company has none.
        if (errorCode === NO_DATA_FOUND && !isUnderMaintenance) keep()
        else onFailure?.(message, errorCode, isUnderMaintenance)
      },
    )
  },
}
