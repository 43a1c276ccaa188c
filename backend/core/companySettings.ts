import { type ByService, SERVICE } from './services.ts'

type Setting = { label: string; value: string | number }
type Part = Setting & { settings?: Record<string, Setting> }

/** The value "Y" means that something is switched on. */
const on = (label: string): Setting => ({ label, value: 'Y' })
const off = (label: string): Setting => ({ label, value: 'N' })

/** The services, all of which the sample company offers at first. */
const services: ByService<Part> = {
  [SERVICE.taxi]: {
    ...on('Taxi'),
    settings: {
      tsc_002: { label: 'Taxi arrives within metres', value: 200 },
      tsc_005: on('Taxi receipts show the booking fee'),
      tsc_010: on('Taxi requests show the vehicle type'),
      tsc_012: { label: 'Taxi is free again within metres', value: 500 },
    },
  },
  [SERVICE.rental]: {
    ...on('Rental'),
    settings: {
      rsc_002: { label: 'Rental arrives within metres', value: 200 },
      rsc_009: on('Rental requests show the vehicle type'),
    },
  },
  [SERVICE.food]: {
    ...on('Food'),
    settings: { dsc_005: { label: 'Food arrives within metres', value: 200 } },
  },
  [SERVICE.parcel]: {
    ...on('Parcel'),
    settings: {
      psc_002: { label: 'Parcel arrives within metres', value: 200 },
      psc_009: on('Parcel requests show the vehicle type'),
    },
  },
  [SERVICE.cargo]: {
    ...on('Cargo'),
    settings: {
      cgsc_002: { label: 'Cargo arrives within metres', value: 200 },
      cgsc_009: on('Cargo requests show the vehicle type'),
    },
  },
}

/**
 * What a company can switch on or off, with the first values of the sample company: the services, then the optional
 * modules. Both have settings of their own.
 */
const parts: Record<string, Part> = {
  service_0: {
    ...on('Common settings'),
    settings: {
      csc_001: on('Requests show the destination'),
      csc_002: on('Requests show the estimated fare'),
      csc_004: { label: 'Smallest step of amounts', value: '0.01' },
      csc_006: { label: 'Lowest Android version code', value: '1' },
      csc_009: { label: 'Lowest iOS version', value: '1.0' },
      csc_012: off('Android update is forced'),
      csc_015: off('iOS update is forced'),
      csc_022: { label: 'Wrong sign-ins before a number is blocked', value: 4 },
      csc_031: { label: 'Minutes until codes are sent again', value: 1 },
      csc_032: { label: 'Distances in 1 kilometres, 2 miles', value: 1 },
      csc_033: { label: 'Smallest withdrawal', value: '10' },
      csc_034: { label: 'Smallest top-up', value: '1' },
    },
  },
  ...Object.fromEntries(Object.entries(services).map(([number, part]) => [`service_${number}`, part])),
  tm_001: { ...on('Street pickup'), settings: { tm_001_00: off('Street pickup asks for the rider') } },
  tm_002: off('Token booking'),
  tm_005: {
    ...on('Scheduled trips'),
    settings: { tmc_005_006: { label: 'Trip starts at most minutes early', value: '30' } },
  },
  pm_002: {
    ...on('Scheduled parcels'),
    settings: { pmc_002_006: { label: 'Parcel starts at most minutes early', value: '30' } },
  },
  rm_001: {
    ...on('Scheduled rentals'),
    settings: { rmc_001_006: { label: 'Rental starts at most minutes early', value: '30' } },
  },
  tm_009: off('Zone pricing'),
  tm_010: on('Queues'),
  tm_019: off('Change of vehicle type on the way'),
  tm_020: {
    ...off('Set destination'),
    settings: { tmc_020_001: { label: 'Radius of the set destination', value: '5' } },
  },
  dm_008: { ...off('Food service areas'), settings: { dmc_008_001: off('Food only in the service area') } },
  dm_010: off('Food subscription'),
  cm_004: off('Incentives'),
  cm_005: off('Referrals'),
  cm_006: off('Rewards'),
  cm_009: off('Sub-companies'),
  cm_010: off('Operational areas'),
  cm_011: off('Operators'),
  cm_012: off('Several languages'),
  cm_014: on('Tolls'),
  cm_017: on('Tips'),
  cm_018: off('Other charges'),
  cm_021: {
    ...on('Analytics'),
    settings: { cm_021_001: on('Analytics of screens'), cm_021_002: off('Analytics of installations') },
  },
  cm_022: off('Verified riders'),
  mm_005: off('Estimates follow the traffic'),
}

const general: Record<string, Setting> = {
  currency: { label: 'Currency', value: 'USD' },
  secondary_currency: { label: 'Second currency', value: '' },
  exchange_rate: { label: 'Its rate', value: 1 },
  taxes: off('Taxes on taxi trips and rentals'),
  asks_much: off('Newcomers hand in all documents and extra fields'),
}

const all = Object.entries(parts).reduce(
  (found, [code, { settings, ...part }]) => Object.assign(found, { [code]: part }, settings),
  { ...general },
)

/** The desk's label for each setting. */
export const settingLabels = Object.fromEntries(Object.entries(all).map(([code, { label }]) => [code, label]))

/** The settings of one company by their codes. */
export type CompanySettings = Record<string, string | number>

/** The settings in which other sample companies differ from the first one. */
const others: Record<string, CompanySettings> = {
  // Everything that a trip can have is switched on, and distances are in miles.
  901: {
    secondary_currency: 'EUR',
    exchange_rate: 0.9,
    taxes: 'Y',
    csc_032: 2,
    tm_002: 'Y',
    tm_019: 'Y',
    tm_020: 'Y',
    cm_018: 'Y',
    cm_022: 'Y',
    // A newcomer is asked everything that a company can ask.
    asks_much: 'Y',
    cm_005: 'Y',
    cm_010: 'Y',
    cm_011: 'Y',
    cm_012: 'Y',
  },
}

export const newSettings = (companyId: string): CompanySettings => ({
  ...Object.fromEntries(Object.entries(all).map(([code, { value }]) => [code, value])),
  ...others[companyId],
})

/** The codes of the services, or of the modules, that are switched on, each with its settings. */
export function switchedOn(company: CompanySettings, kind: 'services' | 'modules') {
  const isWanted = (code: string) => code.startsWith('service_') === (kind === 'services')
  return Object.entries(parts)
    .filter(([code]) => isWanted(code) && company[code] === 'Y')
    .map(([code, { settings = {} }]) => ({
      code,
      config: Object.fromEntries(Object.keys(settings).map(name => [name, company[name]])),
    }))
}
