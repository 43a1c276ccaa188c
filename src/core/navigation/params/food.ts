import type { Id } from '#/base/ids'
import type { FoodOrder, PastFoodOrder } from '#/core/records/food'

type OrderStop = { item: FoodOrder; isPickup: boolean }

export type FoodParams = {
  FoodHome: { screenName?: string; params?: object } | undefined
  FoodCurrentOrder: undefined
  /** Without a service area, the open orders near the driver are shown. */
  FoodOrderTabs: { serviceAreadID?: Id; page?: number } | undefined
  NewFoodOrder: undefined
  FoodNewRequest: { body: FoodOrder }
  /** Without params it shows the order that the driver is working on. */
  FoodLiveTask: { trip: FoodOrder; fromHome?: boolean } | undefined
  FoodPickupDetail: OrderStop
  FoodDeliverDetail: OrderStop
  FoodOrderDetail: { order: PastFoodOrder }
}
