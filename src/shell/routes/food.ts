/*
 * Maps the food delivery routes to screens that load on demand. The request and the screens for
 * the running delivery are urgent for drivers of this service; homes, lists and details load when
 * they first open. No screen here can be swiped away, the request included, because `request`
 * contains `noGesture`.
 */
import { TRIP_TYPE_FOOD_DELIVERY } from '#/config/codes/Constants'
import type { FoodParams } from '#/core/navigation/params/food'
import { onDemand } from '#/shell/onDemand'
import { noGesture, type Routes, request } from './Route'

const urgent = { urgentFor: [TRIP_TYPE_FOOD_DELIVERY] }

/**
 * In `FoodOrderTabs` the page number is the screen's id. Opened without params or without a page,
 * it gets "0", the same id as with page 0, because `Object(undefined)` gives an empty object
 * instead of throwing. Page 1 gets "1" and so counts as a different screen.
 */
export const foodRoutes: Routes<FoodParams> = {
  NewFoodOrder: {
    screen: onDemand(
      async () => (await import('#/features/food/FoodOrderTabs/NewFoodOrder')).NewFoodOrderScreen,
    ),
    ...noGesture,
  },
  FoodCurrentOrder: {
    screen: onDemand(
      async () => (await import('#/features/food/FoodHome/FoodCurrentOrder')).FoodCurrentOrder,
    ),
    ...noGesture,
  },
  FoodHome: {
    screen: onDemand(async () => (await import('#/features/food/FoodHome/FoodHome')).FoodHome),
    ...noGesture,
  },
  FoodOrderTabs: {
    screen: onDemand(async () => (await import('#/features/food/FoodOrderTabs/FoodOrderTabs')).FoodOrderTabs),
    // The notice of open orders must open their page even if the driver already looks at the page with his own orders.
    getId: ({ params }) => String(Object(params).page ?? 0),
    ...noGesture,
  },
  FoodLiveTask: {
    screen: onDemand(
      async () => (await import('#/features/food/FoodLiveTask/FoodLiveTask')).FoodLiveTask,
      urgent,
    ),
    ...noGesture,
  },
  FoodPickupDetail: {
    screen: onDemand(
      async () => (await import('#/features/food/FoodPickupDetail/FoodPickupDetail')).FoodPickupDetail,
      urgent,
    ),
    ...noGesture,
  },
  FoodNewRequest: {
    screen: onDemand(
      async () => (await import('#/features/food/FoodNewRequest/FoodNewRequest')).FoodNewRequest,
      urgent,
    ),
    ...request,
  },
  FoodDeliverDetail: {
    screen: onDemand(
      async () => (await import('#/features/food/FoodDeliverDetail/FoodDeliverDetail')).FoodDeliverDetail,
      urgent,
    ),
    ...noGesture,
  },
  FoodOrderDetail: {
    screen: onDemand(
      async () => (await import('#/features/food/FoodOrderDetail/FoodOrderDetail')).FoodOrderDetail,
    ),
    ...noGesture,
  },
}
