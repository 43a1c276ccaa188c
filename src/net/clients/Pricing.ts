import type { Id } from '#/base/ids'

type SurgePrice = { multiplier: number | string; flat_price: number | string }

/** What a trip costs now, with each type of vehicle. */
export type Pricing = {
  cab_type_list: {
    /** The vehicle type. */
    id: Id
    pricing?: { calculation_method?: number | string }
    surge_price?: SurgePrice
    final_fare?: unknown
  }[]
  surge_price?: SurgePrice
  tax_list?: unknown[]
}

export type Pickup = {
  pickup_location: string
  pickup_latitude: number | string
  pickup_longitude: number | string
}
