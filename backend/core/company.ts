/*
 * Holds one sample company per world and answers the application's questions about it: services,
 * modules, region, currencies, languages and details. The routes read the company afresh at each
 * call, and the desk's action writes into the same settings object. So a change at the desk shows
 * in the next reply, without any step between.
 */
import { randomUUID } from 'node:crypto'
import { squareAround, town } from '../town/town.ts'
import { newSettings, settingLabels, switchedOn } from './companySettings.ts'
import type { DeskAction } from './DeskAction.ts'
import { NOTHING_FOUND, refusal, success } from './http.ts'
import type { Route } from './Route.ts'
import { SERVICE } from './services.ts'
import { perWorld } from './World.ts'

/** The sample company, which runs all services in one town. */
export const companyIn = perWorld(({ build: { texts, settings } }) => {
  // Made once and used twice, so the key that counts after signing in equals the company's uuid.
  // It differs each time a company is created.
  const uuid = randomUUID().replaceAll('-', '')
  return {
    id: texts.COMPANY_ID,
    name: texts.APP_NAME.replace(/(?<=[a-z])(?=[A-Z])/g, ' '),
    uuid,
    /**
     * The keys by which the application names its company: first that of the edition, after signing in that of the
     * company.
     */
    apiKeys: [settings.EDITION_API_KEY, uuid],
    languages: [
      { id: '1', name: 'English', keyword: 'en' },
      { id: '2', name: 'Español', keyword: 'es' },
      { id: '3', name: 'Français', keyword: 'fr' },
      { id: '4', name: 'العربية', keyword: 'ar' },
      { id: '5', name: 'Polski', keyword: 'pl' },
      { id: '6', name: 'Русский', keyword: 'ru' },
      { id: '7', name: 'Latviešu', keyword: 'lv' },
      { id: '8', name: 'አማርኛ', keyword: 'amh' },
      { id: '9', name: 'پښتو', keyword: 'ps' },
      { id: '10', name: 'فارسی', keyword: 'fa' },
      { id: '11', name: 'کوردی', keyword: 'ku' },
      { id: '12', name: 'עברית', keyword: 'he' },
    ],
    settings: newSettings(texts.COMPANY_ID),
  }
})

const nothingChangedSince = 1_767_225_600

/**
 * "as const" keeps the two literals from widening to string when they are spread into a route.
 */
const ask = { method: 'GET', for: 'application' } as const

export const companyRoutes: Route[] = [
  {
    ...ask,
    path: 'v3.2/base/service_config',
    // The code "service_0" goes out as the number 0, so the common settings travel as a service of
    // their own while they are "Y".
    answer: world =>
      success({
        active_services: switchedOn(companyIn(world).settings, 'services').map(({ code, config }) => ({
          service_id: Number(code.replace('service_', '')),
          config,
        })),
      }),
  },
  {
    ...ask,
    path: 'v3.2/base/module_config',
    // Module codes stay texts. A module without settings of its own gets an empty config.
    answer: world =>
      success({
        active_services: switchedOn(companyIn(world).settings, 'modules').map(({ code, config }) => ({
          module_key: code,
          config,
        })),
      }),
  },
  {
    ...ask,
    path: 'v3.2/base/company_region',
    needs: ['company_id'],
    // The region lists the numbers of all services, joined by commas, even those that are switched
    // off.
    answer: world =>
      success({
        last_updated: nothingChangedSince,
        geofence: [
          {
            geofence: squareAround(town, 15_000),
            company_uuid: companyIn(world).uuid,
            company_id: companyIn(world).id,
            currency: companyIn(world).settings.currency,
            type: 1,
            service_type_ids: Object.values(SERVICE).join(),
          },
        ],
      }),
  },
  {
    ...ask,
    path: 'v3.2/base/secondary_currency',
    needs: ['company_id'],
    // An empty second currency, as in the first settings, leads to a refusal with the code 4001.
    // Company 901 starts with EUR and 0.9 and gets both back.
    answer(world) {
      const { settings } = companyIn(world)
      const { secondary_currency, exchange_rate } = settings
      if (!secondary_currency) return refusal('There is no second currency', NOTHING_FOUND)
      return success({
        currency: { currency_code: secondary_currency, currency_exchange_rate: exchange_rate },
      })
    },
  },
  {
    ...ask,
    path: 'v3.2/base/languages',
    needs: ['company_id'],
    answer: world => success({ language_list: companyIn(world).languages }),
  },
  {
    ...ask,
    path: 'v3.2/base/company/:id',
    // The id must match as text, so "01" does not find company "1".
    answer(world, { params }) {
      const company = companyIn(world)
      if (String(params.id) !== company.id) return refusal(`There is no company ${params.id}`)
      return success({
        company_details: {
          company_id: company.id,
          company_uuid: company.uuid,
          name: company.name,
          company_currency: company.settings.currency,
        },
      })
    },
  },
]

export const companyActions: DeskAction[] = [
  {
    name: 'configure',
    label: 'Configure the company',
    fields: world => companyIn(world).settings,
    labels: settingLabels,
    run(world, fields) {
      const company = companyIn(world)
      // The value in place decides the type: "2" for csc_032, now 1, is stored as the number 2,
      // while "0.02" for csc_004 stays a text. Empty text for a number becomes 0.
      for (const [code, text] of Object.entries(fields))
        company.settings[code] = typeof company.settings[code] === 'number' ? Number(text) : text
      return company.settings
    },
  },
]
