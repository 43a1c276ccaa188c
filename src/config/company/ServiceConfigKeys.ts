import {
  TRIP_TYPE_CARGO,
  TRIP_TYPE_FOOD_DELIVERY,
  TRIP_TYPE_NORMAL,
  TRIP_TYPE_PARCEL_DELIVERY,
  TRIP_TYPE_RENTAL,
} from '#/config/codes/Constants'
import type { ByService } from '#/config/codes/services'
import { type ConfigRules, given, givenOr, number, numberOr, on, type Settings } from './ConfigRules'

/** The id under which the server lists the settings that all services share. */
const COMMON = 0

/**
 * Reads the smallest step between two amounts. If it is a whole number such as 5, amounts are rounded up to a multiple
 * of it. A fraction such as 0.01 says how many decimals they have.
 */
function roundingOf({ csc_004: step }: Settings) {
  if (!step) return undefined
  const [whole = '', decimals] = String(step).split('.')
  if (decimals === undefined) return { decimal: 0, round_off: Number.parseInt(whole, 10) || 0 }
  return { decimal: decimals.length || 2, round_off: 0 }
}

/** The fields that each service of the company sets, by its trip type. */
export const ServiceConfigKeys: { readonly [serviceId: number]: ConfigRules | undefined } = {
  [TRIP_TYPE_NORMAL]: {
    module_config: { taxi_enabled: on },
    trip_config: {
      draw_trip_path: on,
      pickup_radius: number('tsc_002'),
      dropoff_radius: numberOr('tsc_012', 0),
      booking_fee: given('tsc_005'),
    },
    request_config: { display_req_vehicle_type: given('tsc_010') },
  },
  [TRIP_TYPE_FOOD_DELIVERY]: {
    module_config: { food_delivery_enabled: on },
    delivery_config: { pickup_radius: number('dsc_005') },
  },
  [TRIP_TYPE_PARCEL_DELIVERY]: {
    module_config: { parcel_delivery_enabled: on },
    parcel_config: { pickup_radius: number('psc_002'), display_req_vehicle_type: given('psc_009') },
  },
  [TRIP_TYPE_RENTAL]: {
    module_config: { rental_enabled: on },
    rental_config: { pickup_radius: number('rsc_002'), display_req_vehicle_type: given('rsc_009') },
  },
  [TRIP_TYPE_CARGO]: {
    module_config: { cargo_delivery_enabled: on },
    cargo_config: { pickup_radius: number('cgsc_002'), display_req_vehicle_type: given('cgsc_009') },
  },
  [COMMON]: {
    trip_config: {
      decimal: (settings, current) => roundingOf(settings)?.decimal ?? current,
      round_off: (settings, current) => roundingOf(settings)?.round_off ?? current,
    },
    app_version: {
      android_version: givenOr('csc_006', '0'),
      android_force_update: givenOr('csc_012', 'N'),
      ios_version: givenOr('csc_009', '0'),
      ios_force_update: givenOr('csc_015', 'N'),
    },
    request_config: {
      display_destination_address: givenOr('csc_001', 'N'),
      display_estimated_amount: givenOr('csc_002', 'N'),
    },
    signup_config: { max_attempt: numberOr('csc_022', 4), resend_block_min: numberOr('csc_031', 1) },
    format_config: { distance_unit: numberOr('csc_032', 1) },
    wallet_config: {
      min_withdraw_amount: givenOr('csc_033', '0'),
      min_topup_amount: givenOr('csc_034', '0'),
    },
  },
} satisfies ByService<ConfigRules> & { [COMMON]: ConfigRules }
