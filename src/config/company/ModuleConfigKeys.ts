import { type ConfigRules, givenOr, on } from './ConfigRules'

const CONFIG_STREET_PICKUP = 'tm_001'
const CONFIG_STREET_PICKUP_DETAIL = 'tm_001_00'
const CONFIG_TOKEN_BOOKING = 'tm_002'
const CONFIG_SCHEDULE_TAXI_ENABLED = 'tm_005'
const CONFIG_SCHEDULE_START_WINDOW = 'tmc_005_006'
const CONFIG_ZONE_PRICING = 'tm_009'
const CONFIG_QUEUE_ENABLED = 'tm_010'
const CONFIG_CHANGE_VEHICLE_TYPE_ON_RIDE = 'tm_019'
const CONFIG_SET_DESTINATION = 'tm_020'
const CONFIG_SET_DESTINATION_RADIUS = 'tmc_020_001'
const CONFIG_SCHEDULE_PARCEL_ENABLED = 'pm_002'
const CONFIG_PARCEL_SCHEDULE_START_WINDOW = 'pmc_002_006'
const CONFIG_PARTNER_SERVICE_AREA = 'dm_008'
const CONFIG_PARTNER_RESTRICT_SERVICE_AREA = 'dmc_008_001'
const CONFIG_PARTNER_SUBSCRIPTION = 'dm_010'
const CONFIG_SCHEDULE_RENTAL_ENABLED = 'rm_001'
const CONFIG_RENTAL_SCHEDULE_START_WINDOW = 'rmc_001_006'
const CONFIG_INCENTIVE_ENABLED = 'cm_004'
const CONFIG_REFERRAL_ENABLED = 'cm_005'
const CONFIG_REWARD_ENABLED = 'cm_006'
const CONFIG_SUB_COMPANY = 'cm_009'
const CONFIG_OPERATIONAL_AREA = 'cm_010'
const CONFIG_OPERATOR_ENABLED = 'cm_011'
const CONFIG_MULTI_LANG = 'cm_012'
const CONFIG_TOLLS_ENABLED = 'cm_014'
const CONFIG_TIP_ENABLED = 'cm_017'
const CONFIG_OTHER_CHARGES_ENABLED = 'cm_018'
const CONFIG_ANALYTICS = 'cm_021'
const CONFIG_ANALYTICS_GOOGLE = 'cm_021_001'
const CONFIG_ANALYTICS_APP_FLYER = 'cm_021_002'
const CONFIG_VERIFIED_USER = 'cm_022'
const CONFIG_REAL_TIME_ESTIMATION = 'mm_005'

/**
 * The fields that each optional module sets, by the module's code. The server lists only the modules that the company has
 * switched on.
 */
export const ModuleConfigKeys: { readonly [moduleKey: string]: ConfigRules | undefined } = {
  [CONFIG_STREET_PICKUP]: {
    trip_config: {
      street_pickup_enabled: on,
      street_pickup_detail_required: givenOr(CONFIG_STREET_PICKUP_DETAIL, 'N'),
    },
  },
  [CONFIG_TOKEN_BOOKING]: { trip_config: { token_booking_enabled: on } },
  [CONFIG_SCHEDULE_TAXI_ENABLED]: {
    schedule_config: { minimum_start_time: givenOr(CONFIG_SCHEDULE_START_WINDOW, '0') },
  },
  [CONFIG_ZONE_PRICING]: { module_config: { zone_pricing_enabled: on } },
  [CONFIG_QUEUE_ENABLED]: { module_config: { queue_servivce_enabled: on } },
  [CONFIG_CHANGE_VEHICLE_TYPE_ON_RIDE]: { module_config: { change_vehicle_type_on_ride: on } },
  [CONFIG_SET_DESTINATION]: {
    module_config: { set_destination_enabled: on },
    set_destination_config: { set_destination_radius: givenOr(CONFIG_SET_DESTINATION_RADIUS, '0') },
  },
  [CONFIG_SCHEDULE_PARCEL_ENABLED]: {
    parcel_schedule_config: { minimum_start_time: givenOr(CONFIG_PARCEL_SCHEDULE_START_WINDOW, '0') },
  },
  [CONFIG_PARTNER_SERVICE_AREA]: {
    delivery_config: {
      service_area_enable: on,
      restrict_service_area: givenOr(CONFIG_PARTNER_RESTRICT_SERVICE_AREA, 'N'),
    },
  },
  [CONFIG_PARTNER_SUBSCRIPTION]: { delivery_config: { partner_subscription_enable: on } },
  [CONFIG_SCHEDULE_RENTAL_ENABLED]: {
    rental_schedule_config: { minimum_start_time: givenOr(CONFIG_RENTAL_SCHEDULE_START_WINDOW, '0') },
  },
  [CONFIG_INCENTIVE_ENABLED]: { module_config: { incentive_enabled: on } },
  [CONFIG_REFERRAL_ENABLED]: { module_config: { referral_enabled: on } },
  [CONFIG_REWARD_ENABLED]: { module_config: { reward_enabled: on } },
  [CONFIG_SUB_COMPANY]: { module_config: { sub_company_enabled: on } },
  [CONFIG_OPERATIONAL_AREA]: { module_config: { operational_area_enabled: on } },
  [CONFIG_OPERATOR_ENABLED]: { module_config: { operator_enabled: on } },
  [CONFIG_MULTI_LANG]: { signup_config: { multi_language: on } },
  [CONFIG_TOLLS_ENABLED]: { trip_config: { tolls_enabled: on } },
  [CONFIG_TIP_ENABLED]: { trip_config: { tip_enabled: on } },
  [CONFIG_OTHER_CHARGES_ENABLED]: { trip_config: { other_charges_enabled: on } },
  [CONFIG_ANALYTICS]: {
    analytics_config: {
      google_analytics_enabled: settings => settings[CONFIG_ANALYTICS_GOOGLE] === 'Y',
      appflyer_enabled: settings => settings[CONFIG_ANALYTICS_APP_FLYER] === 'Y',
    },
  },
  [CONFIG_VERIFIED_USER]: { module_config: { verified_user_enabled: on } },
  [CONFIG_REAL_TIME_ESTIMATION]: { trip_config: { realtime_estimation: on } },
}
