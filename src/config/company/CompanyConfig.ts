import type { Numeric } from '#/config/codes/TripPricing'

/** Only "Y" switches something on. */
export type Flag = 'Y' | 'N'

type ServiceConfig = {
  /** Metres. If absent or 0, 200 is used. */
  pickup_radius?: number
  /** A request shows the vehicle type if this is present and not "N". */
  display_req_vehicle_type?: Flag
}

/** How many minutes before its time a scheduled job can be started. */
type ScheduleConfig = { minimum_start_time: Numeric }

/** What the company has switched on for its drivers, and its limits. It is read again at each start. */
export type CompanyConfig = {
  app_version: {
    android_version: string
    android_force_update: Flag
    ios_version: string
    ios_force_update: Flag
  }
  format_config: {
    /** 1 means kilometres, any other value miles. */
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
    /** Metres. If absent or 0, 200 is used. */
    pickup_radius?: number
    /**
     * This many metres before the drop-off the driver can get the next request. 0 means that he gets none before the end.
     */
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
    /** The number of decimals with which amounts are shown. */
    decimal: number
    /** Amounts are rounded up to a multiple of this; 0 means no rounding. */
    round_off: number
  }
  request_config: {
    display_destination_address?: Flag
    display_estimated_amount?: Flag
    display_req_vehicle_type?: Flag
  }
  parcel_config: ServiceConfig
  cargo_config: ServiceConfig
  /** Its `pickup_radius` has no effect: rentals use the one in `trip_config`. */
  rental_config: ServiceConfig
  delivery_config: {
    /** Metres. If absent or 0, 200 is used. */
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
    /** After so many wrong sign-ins or resent codes the phone number is blocked. */
    max_attempt: number
    /** Minutes for which no further code is sent. */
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
