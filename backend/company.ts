import { randomUUID } from 'node:crypto'
import { success } from './http.ts'
import type { Route } from './Route.ts'
import { squareAround, town } from './town.ts'

type Settings = Record<string, string | number>

/** The sample company, which runs all five services in one town. */
export const newCompany = () => ({
  uuid: randomUUID().replaceAll('-', ''),
  currency: 'USD',
  secondaryCurrency: undefined as { currency_code: string; currency_exchange_rate: number } | undefined,
  languages: [
    { id: '1', name: 'English', keyword: 'en' },
    { id: '2', name: 'Español', keyword: 'es' },
    { id: '3', name: 'Français', keyword: 'fr' },
    { id: '4', name: 'العربية', keyword: 'ar' },
  ],
  /** By the number that the platform gives each service; 0 holds what all have in common. */
  services: {
    0: {
      csc_001: 'Y', // requests show their destination
      csc_002: 'Y', // and the estimated fare
      csc_004: '0.01', // the smallest coin
      csc_006: '1', // the lowest Android version accepted
      csc_009: '1.0',
      csc_012: 'N', // its update is forced
      csc_015: 'N',
      csc_022: 4, // wrong sign-ins before a number is blocked
      csc_031: 1, // minutes until codes are sent again
      csc_032: 1, // kilometres
      csc_033: '10', // smallest withdrawal
      csc_034: '1', // smallest top-up
    },
    1: { tsc_002: 200, tsc_005: 'Y', tsc_010: 'Y', tsc_012: 500 },
    2: { rsc_002: 200, rsc_009: 'Y' },
    7: { dsc_005: 200 },
    8: { psc_002: 200, psc_009: 'Y' },
    9: { cgsc_002: 200, cgsc_009: 'Y' },
  } as Record<number, Settings>,
  /** The optional modules that the company has switched on. */
  modules: {
    tm_001: { tm_001_00: 'N' }, // street pickup
    tm_005: { tmc_005_006: '30' }, // scheduled trips, with the minutes before which none starts
    pm_002: { pmc_002_006: '30' },
    rm_001: { rmc_001_006: '30' },
    cm_014: {}, // tolls
    cm_017: {}, // tips
  } as Record<string, Settings>,
})

const nothingChangedSince = 1_767_225_600

export const companyRoutes: Route[] = [
  {
    method: 'GET',
    path: 'v3.2/base/service_config',
    answer: ({ company }) =>
      success({
        active_services: Object.entries(company.services).map(([id, config]) => ({
          service_id: Number(id),
          config,
        })),
      }),
  },
  {
    method: 'GET',
    path: 'v3.2/base/module_config',
    answer: ({ company }) =>
      success({
        active_services: Object.entries(company.modules).map(([module_key, config]) => ({
          module_key,
          config,
        })),
      }),
  },
  {
    method: 'GET',
    path: 'v3.2/base/company_region',
    answer: ({ company }, { params }) =>
      success({
        last_updated: nothingChangedSince,
        geofence: [
          {
            geofence: squareAround(town, 15_000),
            company_uuid: company.uuid,
            company_id: params.company_id,
            currency: company.currency,
            type: 1,
            service_type_ids: '1,2,7,8,9',
          },
        ],
      }),
  },
  {
    method: 'GET',
    path: 'v3.2/base/secondary_currency',
    answer: ({ company }) => success({ currency: company.secondaryCurrency }),
  },
  {
    method: 'GET',
    path: 'v3.2/base/languages',
    answer: ({ company }) => success({ language_list: company.languages }),
  },
]
