import type { Id } from '#/base/ids'
import type { Numeric, TripPricing } from '#/config/codes/TripPricing'

type SurgePrice = { multiplier: Numeric; flat_price: Numeric }

/** What a trip costs now, with each type of vehicle. */
export type Pricing = {
  cab_type_list: (TripPricing & {
    /** The vehicle type. */
    id: Id
  })[]
  surge_price?: SurgePrice
  tax_list?: unknown[]
}

export type Pickup = {
  pickup_location: string
  pickup_latitude: number | string
  pickup_longitude: number | string
}
