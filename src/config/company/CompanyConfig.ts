import type { Numeric } from '#/config/codes/TripPricing'

/** A switch is on only when it is exactly "Y". */
export type Flag = 'Y' | 'N'

type ServiceConfig = {
  /** Metres; readers take 200 when it is absent or 0. */
  pickup_radius?: number
  /** The new-request screen shows the vehicle type while this is present and not "N". */
  display_req_vehicle_type?: Flag
}

/** Minutes before its time from which a scheduled job can be started. */
type ScheduleConfig = { minimum_start_time: Numeric }

/** What the company switched on for its drivers, and its thresholds; rebuilt at each start. */
export type CompanyConfig = {
  app_version: {
    android_version: string
    android_force_update: Flag
    ios_version: string
    ios_force_update: Flag
  }
  format_config: {
    /** 1 kilometres, any other value miles. */
    distance_unit: number
  }
  module_config: {
    taxi_enabled: Flag
    rental_enabled: Flag
    parcel_delivery_enabled: Flag
    cargo_delivery_enabled: Flag
    food_delivery_enabled: Flag
    queue_servivce_enabled: Flag
    referral_enabled: Flag
    reward_enabled: Flag
    incentive_enabled: Flag
    sub_company_enabled: Flag
    operational_area_enabled: Flag
    operator_enabled: Flag
    change_vehicle_type_on_ride: Flag
    change_luggage_on_ride: Flag
    zone_pricing_enabled: Flag
    verified_user_enabled: Flag
    set_destination_enabled: Flag
  }
  set_destination_config: {
    /** Kilometres, as the server sends them. */
    set_destination_radius?: Numeric
  }
  trip_config: {
    /** Metres; readers take 200 when it is absent or 0. */
    pickup_radius?: number
    /** Metres from the drop-off within which a driver counts as free for the next request; 0 never. */
    dropoff_radius: number
    draw_trip_path: Flag
    realtime_estimation: Flag
    booking_fee?: Flag
    street_pickup_enabled: Flag
    street_pickup_detail_required: Flag
    token_booking_enabled: Flag
    tolls_enabled: Flag
    display_ongoing_trip_fare: Flag
    tip_enabled: Flag
    other_charges_enabled: Flag
    /** Decimals of every amount shown. */
    decimal: number
    /** Amounts are rounded up to a multiple of it; 0 never. */
    round_off: number
  }
  request_config: {
    display_destination_address?: Flag
    display_estimated_amount?: Flag
    display_req_vehicle_type?: Flag
  }
  parcel_config: ServiceConfig
  cargo_config: ServiceConfig
  rental_config: ServiceConfig
  delivery_config: {
    /** Metres; readers take 200 when it is absent or 0. */
    pickup_radius?: number
    service_area_enable: Flag
    restrict_service_area: Flag
    partner_subscription_enable: Flag
  }
  schedule_config: ScheduleConfig
  parcel_schedule_config: ScheduleConfig
  rental_schedule_config: ScheduleConfig
  signup_config: {
    bank_details_enabled: Flag
    driver_documents_enabled: Flag
    driver_extra_fields_enabled: Flag
    vehicle_registration_enabled: Flag
    vehicle_documents_enabled: Flag
    vehicle_extra_fields_enabled: Flag
    multi_language: Flag
    /** Wrong sign-ins or resent codes before the phone number is blocked. */
    max_attempt: number
    /** Minutes for which resends stay blocked. */
    resend_block_min: number
  }
  wallet_config: {
    min_topup_amount: Numeric
    min_withdraw_amount: Numeric
  }
  analytics_config: {
    google_analytics_enabled: boolean
    appflyer_enabled: boolean
  }
}
