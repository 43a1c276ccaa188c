import type { Id } from '#/base/ids'
import type { FoodOrder, PastFoodOrder } from '#/core/records/food'

type OrderStop = { item: FoodOrder; isPickup: boolean }

export type FoodParams = {
  FoodHome: { screenName?: string; params?: object } | undefined
  FoodCurrentOrder: undefined
  /** Without a service area the open orders are asked for by the driver's position. */
  FoodOrderTabs: { serviceAreadID?: Id; page?: number } | undefined
  NewFoodOrder: undefined
  FoodNewRequest: { body: FoodOrder }
  /** Without params the order in hand. */
  FoodLiveTask: { trip: FoodOrder; fromHome?: boolean } | undefined
  FoodPickupDetail: OrderStop
  FoodDeliverDetail: OrderStop
  FoodOrderDetail: { order: PastFoodOrder }
}
