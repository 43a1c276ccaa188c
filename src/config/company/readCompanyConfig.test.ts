/*
 * Checks how `readCompanyConfig` turns the server's lists of services and modules into one
 * configuration. Each test builds a few entries by hand, passes them in, and compares single
 * sections of the result with the expected values. The settings have short coded keys in the
 * entries and readable field names in the result, so an expectation also records which key feeds
 * which field. Fields that no entry touches are expected to have their default.
 */
import { expect, test } from 'vitest'
import { getDefautDriverConfig } from './getDefautDriverConfig'
import { type ModuleEntry, readCompanyConfig, type ServiceEntry } from './readCompanyConfig'

/**
 * The settings default to an empty object, so an entry made here always has a `config`. The last
 * test writes its entries out because it needs some without one.
 */
const service = (service_id: number, config: ServiceEntry['config'] = {}): ServiceEntry => ({
  service_id,
  config,
})
const module = (module_key: string, config: ModuleEntry['config'] = {}): ModuleEntry => ({
  module_key,
  config,
})

test('a company without settings has the defaults, in a record of its own', () => {
  const company = readCompanyConfig()
  expect(company).toEqual(getDefautDriverConfig())
  company.module_config.taxi_enabled = 'Y'
  // Neither these two service numbers nor this module key leads to a change, so a server may list
  // entries that the application does not know.
  expect(readCompanyConfig([service(10), service(42)], [module('xx_001')])).toEqual(getDefautDriverConfig())
})

test('services come in any order, and each sets only its own fields', () => {
  // Service 9 stands before 0 here to show that the order does not matter. Its entry also carries
  // `psc_009`, a key that is not its own.
  const company = readCompanyConfig([
    service(9, { cgsc_002: 350, cgsc_009: 'N', psc_009: 'N' }),
    service(1, { tsc_002: 150, tsc_005: 'Y', tsc_010: 'Y', tsc_012: 500 }),
    service(0, {
      csc_001: 'Y',
      csc_006: '12',
      csc_012: 'Y',
      csc_022: 3,
      csc_031: 5,
      csc_032: 2,
      csc_034: '20',
    }),
  ])
  expect(company.module_config).toMatchObject({
    taxi_enabled: 'Y',
    cargo_delivery_enabled: 'Y',
    parcel_delivery_enabled: 'N',
  })
  // The 350 from `cgsc_002` lands in the cargo section alone.
  expect(company.cargo_config).toEqual({ pickup_radius: 350, display_req_vehicle_type: 'N' })
  // No entry for parcels is listed, so the stray `psc_009: 'N'` is ignored and the vehicle type
  // stays at 'Y'.
  expect(company.parcel_config).toEqual({ pickup_radius: 200, display_req_vehicle_type: 'Y' })
  expect(company.trip_config).toMatchObject({ pickup_radius: 150, dropoff_radius: 500, booking_fee: 'Y' })
  expect(company.request_config).toEqual({
    display_destination_address: 'Y',
    display_estimated_amount: 'N',
    display_req_vehicle_type: 'Y',
  })
  expect(company.app_version).toMatchObject({ android_version: '12', android_force_update: 'Y' })
  expect(company.signup_config).toMatchObject({ max_attempt: 3, resend_block_min: 5 })
  expect(company.format_config.distance_unit).toBe(2)
  // Amounts stay texts, unlike the radii and counts above.
  expect(company.wallet_config).toEqual({ min_topup_amount: '20', min_withdraw_amount: '0' })
})

// The service's number may be a text too: `Number('1')` finds the same rules as 1.
test('a number that comes as a text is read as a number', () => {
  const company = readCompanyConfig([
    { service_id: '1', config: { tsc_002: '150', tsc_012: '0' } },
    { service_id: '0', config: { csc_022: '3', csc_032: '1' } },
  ])
  expect(company.trip_config).toMatchObject({ pickup_radius: 150, dropoff_radius: 0 })
  expect(company.signup_config.max_attempt).toBe(3)
  expect(company.format_config.distance_unit).toBe(1)
})

// Both services are listed but bring no settings. Some fields then fall back to a value, such as 4
// attempts, while the pickup radius has no fallback, so its readers must expect undefined.
test('a setting that a service leaves out has its default, or is undefined', () => {
  const company = readCompanyConfig([service(1), service(0)])
  expect(company.trip_config).toMatchObject({ pickup_radius: undefined, dropoff_radius: 0 })
  expect(company.request_config.display_req_vehicle_type).toBeUndefined()
  expect(company.signup_config).toMatchObject({ max_attempt: 4, resend_block_min: 1 })
})

// Each row has a step and the rounding it leads to. A step with a point gives the number of
// decimals, so 0.01 means 2 and '0.5' means 1. A whole step such as 5 gives no decimals and
// becomes `round_off`. The text '0' differs from the number 0: the text means no decimals, while
// the number counts as not set and gives 1, as null and undefined do.
test.each([
  [0.01, { decimal: 2, round_off: 0 }],
  ['0.5', { decimal: 1, round_off: 0 }],
  [5, { decimal: 0, round_off: 5 }],
  ['5.', { decimal: 2, round_off: 0 }],
  ['0', { decimal: 0, round_off: 0 }],
  ['none', { decimal: 0, round_off: 0 }],
  [0, { decimal: 1, round_off: 0 }],
  [null, { decimal: 1, round_off: 0 }],
  ['', { decimal: 1, round_off: 0 }],
  [undefined, { decimal: 1, round_off: 0 }],
])('the smallest step %j means %j', (csc_004, rounding) => {
  expect(readCompanyConfig([service(0, { csc_004 })]).trip_config).toMatchObject(rounding)
})

test('a module is on if the server lists it, and its settings are read', () => {
  const company = readCompanyConfig(undefined, [
    module('tm_001', { tm_001_00: 'Y' }),
    module('tm_005'),
    module('tm_020', { tmc_020_001: '7' }),
    module('dm_008', { dmc_008_001: 'Y' }),
    module('cm_012'),
    module('cm_021', { cm_021_001: 'y', cm_021_002: 'Y' }),
    module('cm_022'),
  ])
  expect(company.trip_config).toMatchObject({
    street_pickup_enabled: 'Y',
    street_pickup_detail_required: 'Y',
    token_booking_enabled: 'N',
  })
  expect(company.schedule_config.minimum_start_time).toBe('0')
  expect(company.set_destination_config.set_destination_radius).toBe('7')
  expect(company.delivery_config).toMatchObject({ service_area_enable: 'Y', restrict_service_area: 'Y' })
  expect(company.signup_config.multi_language).toBe('Y')
  // Here the result is a boolean and not 'Y' or 'N'. Only the capital letter counts, so 'y' leaves
  // the first one off.
  expect(company.analytics_config).toEqual({ google_analytics_enabled: false, appflyer_enabled: true })
  expect(company.module_config).toMatchObject({ set_destination_enabled: 'Y', verified_user_enabled: 'Y' })
})

// Without a `config`, `readCompanyConfig` applies the rules to an empty object, so the result has
// the same fallbacks as an entry with empty settings.
test('an entry without settings switches its service or module on, and changes nothing else', () => {
  const company = readCompanyConfig([{ service_id: 1 }, { service_id: 0 }], [{ module_key: 'tm_001' }])
  expect(company.module_config.taxi_enabled).toBe('Y')
  expect(company.trip_config).toMatchObject({ street_pickup_enabled: 'Y', dropoff_radius: 0, decimal: 1 })
})
