/*
 * Tests `ConfigurationService` against a replaced `fetch`, and checks both the requests sent and
 * what ends up in the session. `serve` sets the answers and returns the list of addresses asked
 * for. `outcome` turns the callbacks into a promise. The tests share one store, so several of them
 * first put a value there and then check whether it is kept, replaced or cleared.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { BuildSettings, RunSettings } from '#/base/BuildSettings'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { setSessionField, store } from '#/core/store/store'
import { refused } from '#/testing/answerByPath'
import { waitFor } from '#/testing/waitFor'
import { ConfigurationService } from './ConfigurationService'

/** A success that says nothing more. */
const NO_DATA = 'no data'

/** Answers a request by the end of its path, and refuses a path that is not listed here. */
function serve(answers: Record<string, unknown>) {
  // Each call of `serve` starts a new list and replaces the earlier answers, so a test can change
  // the server's mind halfway.
  const asked: URL[] = []
  vi.spyOn(window, 'fetch').mockImplementation(async address => {
    const url = new URL(String(address), location.origin)
    asked.push(url)
    // The key is the last part of the path: "/json" finds `json`. A path without an entry gives
    // undefined, and so status 0 below.
    const data = answers[url.pathname.split('/').at(-1) ?? '']
    if (data && Object(data).error_code) return Response.json({ status: 0, ...data })
    // The look-up of the country reads the bare reply, without the `status` and `data` that wrap
    // the other answers.
    if (url.host === 'place.test') return Response.json(data)
    return Response.json(data === NO_DATA ? { status: 1 } : { status: data ? 1 : 0, data })
  })
  return asked
}

const session = () => store.getState().session

/** Runs an operation, and resolves with the result, or with "failed". */
const outcome = <Result>(run: (onSuccess: (result: Result) => void, onFailure: () => void) => void) =>
  new Promise(resolve => run(resolve, () => resolve('failed')))

beforeEach(() => {
  Object.assign(RunSettings, { IP_LOCATION_URL: 'https://place.test' })
  store.dispatch(setSessionField('company', { company_id: 12 }))
  // Cleared, so that a country found later was chosen by the test itself.
  store.dispatch(setSessionField('default_country', undefined))
})
afterEach(() => {
  vi.restoreAllMocks()
})

test('the configuration is read from both lists', async () => {
  const asked = serve({
    service_config: { active_services: [{ service_id: 1, config: { tsc_002: 150 } }] },
    module_config: { active_services: [{ module_key: 'cm_017', config: {} }] },
  })
  expect(await outcome(ConfigurationService.loadSerivceConfiguration)).toMatchObject({
    module_config: { taxi_enabled: 'Y', food_delivery_enabled: 'N' },
    trip_config: { pickup_radius: 150, tip_enabled: 'Y' },
  })
  // One request for each list. A look-up of the country would add a third, but none is made when
  // the edition names its country.
  expect(asked.map(({ search }) => search)).toEqual(['?timestamp=0', '?timestamp=0'])
  expect(session().default_country?.shortName).toBe(EditionConfig.defaultCountryCode)
})

test('the configuration is not used if one of its two lists is missing', async () => {
  // `module_config` is not listed, so the second request is refused after the first has succeeded.
  serve({ service_config: { active_services: [{ service_id: 1, config: {} }] } })
  expect(await outcome(ConfigurationService.loadSerivceConfiguration)).toBe('failed')
})

test('without a country of its own, an edition uses the country of the phone’s network address', async () => {
  vi.spyOn(EditionConfig, 'defaultCountryCode', 'get').mockReturnValue(undefined)
  serve({ json: { countryCode: 'ZA' } })
  await ConfigurationService.getDefaultCountry()
  expect(session().default_country?.code).toBe('+27')

  // The failed look-up is caught inside `getDefaultCountry`, so the promise still resolves and the
  // choice made for ZA stays.
  vi.spyOn(window, 'fetch').mockRejectedValue(new TypeError('Failed to fetch'))
  await ConfigurationService.getDefaultCountry()
  expect(session().default_country?.code).toBe('+27')

  // This look-up succeeds, but no country in the list has this code. Unlike a failure, that clears
  // the earlier choice.
  serve({ json: { countryCode: 'XX' } })
  await ConfigurationService.getDefaultCountry()
  expect(session().default_country).toBeUndefined()
})

/**
 * The area has four parts between the bars. The empty one and the lone "7" are no corners and are
 * dropped. "31,-40,9" is kept as 31 and -40 without its third number, so two corners remain.
 */
const region = {
  geofence: '30.5,-40.25||7|31,-40,9',
  company_uuid: 'C0MPANY',
  company_id: 12,
  currency: 'USD',
  type: 1,
  service_type_ids: '1,8',
}

test('new regions replace the earlier ones, but an empty list does not', async () => {
  const asked = serve({ company_region: { last_updated: 5, geofence: [region] } })
  // The 77 must not reach the server, which is asked about the build's company. `getRegion`
  // returns nothing to await, hence the `waitFor`.
  ConfigurationService.getRegion(77)
  await waitFor(() => expect(session().opearation_region).toBeDefined())
  expect(asked[0]?.searchParams.get('company_id')).toBe(BuildSettings.COMPANY_ID)
  const kept = {
    last_updated: 5,
    geofences: [
      {
        geoData: [
          { latitude: 30.5, longitude: -40.25 },
          { latitude: 31, longitude: -40 },
        ],
        service_type_ids: '1,8',
        company: { company_uuid: 'C0MPANY', id: 12, currency: 'USD', type: 1 },
      },
    ],
  }
  expect(session().opearation_region).toEqual(kept)

  // Both answers count as a success, yet the stored regions stay whole: even `last_updated`
  // remains 5 and does not become 6.
  for (const company_region of [{ last_updated: 6, geofence: [] }, NO_DATA]) {
    serve({ company_region })
    // `getRegion` takes the failure callback before the success callback, so the two are swapped
    // here.
    const asked = outcome<void>((done, fail) => ConfigurationService.getRegion(undefined, fail, done))
    expect(await asked).toBeUndefined()
    expect(session().opearation_region).toEqual(kept)
  }
})

test('a region may write its services in another form, and one without an area is left out', async () => {
  // `String` joins a list with commas, so [1, 8] becomes "1,8". A missing value becomes an empty
  // text.
  const written = ['1,8', [1, 8], ['1', '8'], 8, '8', undefined]
  const geofence = [
    { ...region, geofence: undefined },
    ...written.map(service_type_ids => ({ ...region, service_type_ids })),
  ]
  serve({ company_region: { last_updated: 7, geofence } })
  ConfigurationService.getRegion()
  // Waits for the 7, because regions from an earlier test may still be in the store and would
  // satisfy a mere check for presence.
  await waitFor(() => expect(session().opearation_region?.last_updated).toBe(7))
  const services = session().opearation_region?.geofences.map(({ service_type_ids }) => service_type_ids)
  expect(services).toEqual(['1,8', '1,8', '1,8', '8', '8', ''])
})

// The server can say "none" in three ways: with empty data, with no data, or with a refusal of
// code 4001. Each must count as a success and clear the currency that the first request stored.
test.each([{}, NO_DATA, refused(4001)])('a company without a second currency has none (%j)', async none => {
  const currency = { currency_code: 'LBP', currency_exchange_rate: 3.75 }
  const asked = serve({ secondary_currency: { currency } })
  await outcome<void>(ConfigurationService.getCompanyCurrency)
  expect(session().secondary_company_currency).toEqual(currency)
  // Here the company is the session's 12, whereas the regions are asked for by the build's
  // company.
  expect(asked[0]?.searchParams.get('company_id')).toBe('12')

  serve({ secondary_currency: none })
  expect(await outcome<void>(ConfigurationService.getCompanyCurrency)).toBeUndefined()
  expect(session().secondary_company_currency).toBeUndefined()
})

// Code 4001 together with the maintenance mark does not mean that the company has no second
// currency. Clearing the rate then would lose a valid one.
test.each([refused(1), { ...refused(4001), under_maintainance: 'Y' }])(
  'a refusal for another reason leaves the known second currency (%j)',
  async refusal => {
    const currency = { currency_code: 'LBP', currency_exchange_rate: 3.75 }
    store.dispatch(setSessionField('secondary_company_currency', currency))
    serve({ secondary_currency: refusal })
    expect(await outcome<void>(ConfigurationService.getCompanyCurrency)).toBe('failed')
    expect(session().secondary_company_currency).toEqual(currency)
  },
)

test('the languages are those of the company', async () => {
  const language_list = [{ id: '2', name: 'Español', keyword: 'es' }]
  const asked = serve({ languages: { language_list } })
  // The caller gets the bare list, not the reply around it.
  expect(await outcome(ConfigurationService.getLanguages)).toEqual(language_list)
  expect(asked[0]?.search).toBe('?company_id=12&user_type=1')
})
