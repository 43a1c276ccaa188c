import type { Degrees } from '#/base/geo'
import type { Id } from '#/base/ids'
import type { Numeric } from '#/config/codes/TripPricing'
import type { UserRecord } from './driver'
import type { JobRecord, Tip } from './job'

/** A restaurant or a shop. */
export type FoodVendor = {
  /** The id that orders have in `vendor_id`. */
  user_id?: Id
  vendor_id?: Id
  title?: string
  address?: string
  logo?: string
  latitude?: Degrees
  longitude?: Degrees
}

type FoodCustomer = Pick<UserRecord, 'first_name' | 'last_name' | 'image' | 'dial_code' | 'phone_number'>

export type FoodOrderItem = {
  quantity?: Numeric
  /** The price of one piece. */
  item_price?: Numeric
  product_details?: { name?: string; image?: string }
  variant?: { name?: string; price?: Numeric }
  options?: { option_value?: string; option_price?: Numeric }[]
}

/**
 * A food order as the server sends it, over the live link or from the history. The phone adds the last fields, which it
 * looks up itself.
 */
export type FoodOrder = Omit<JobRecord, 'id' | 'vendor' | 'user' | 'delivery_location_details'> & {
  id: Id
  order_number?: Id
  vendor_id?: Id
  /** The driver to whom the order is assigned. */
  partner_id?: Id
  trip_type?: Numeric
  /** A date text or milliseconds, never Unix seconds. */
  request_time?: string | number
  request_time_out?: Numeric
  delivery_location_details?: {
    delivery_latitude?: Degrees
    delivery_longitude?: Degrees
    delivery_address?: string
  }
  customer_notes?: string
  no_contact_delivery?: boolean | Numeric
  /** 1 or "Y" if the order is paid. */
  payment_done?: Numeric
  wallet_id?: Id
  total_items?: Numeric
  final_fare?: Numeric
  final_amount?: Numeric
  /** Metres from the driver to the vendor. */
  other_details?: { est_pickup_distance?: Numeric }
  /** A request has `location`; an order in the history has the other fields. */
  vendor_details?: { location?: FoodVendor; image?: string; title?: string; address?: string }

  vendor?: FoodVendor
  user?: FoodCustomer
  order_items?: FoodOrderItem[]
  /** The cash that the driver must collect. */
  est_fare?: Numeric
  givenTip?: Tip
}

/** A row of the driver's history. */
export type PastFoodOrder = Partial<FoodOrder> & {
  delivery_request_id: Id
  other_info?: { total_items?: Numeric }
  fare_details?: {
    [Part in 'gross_amount' | 'total_tax' | 'other_charges' | 'delivery_charge' | 'total_amount']?: Numeric
  }
}

/** `area_geofence` lists the corners of the area, as "latitude,longitude|latitude,longitude". */
export type DeliveryServiceArea = { id?: Id; area_geofence?: string }
