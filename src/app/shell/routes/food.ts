/*
 * Supplies the food delivery rows, all with `PlainScreen` and no closing swipe.
 */
import type { FoodParams } from '#/app/core/navigation/params/food'
import { PlainScreen } from '#/app/shell/PlainScreen'
import { noGesture, type Routes, request } from './Route'

/**
 * FoodNewRequest also gets `animation: 'none'` and the pending request's params from `request`,
 * which repeats the disabled gesture that `noGesture` sets.
 */
export const foodRoutes: Routes<FoodParams> = {
  NewFoodOrder: { screen: PlainScreen, ...noGesture },
  FoodCurrentOrder: { screen: PlainScreen, ...noGesture },
  FoodHome: { screen: PlainScreen, ...noGesture },
  FoodOrderTabs: { screen: PlainScreen, ...noGesture },
  FoodLiveTask: { screen: PlainScreen, ...noGesture },
  FoodPickupDetail: { screen: PlainScreen, ...noGesture },
  FoodNewRequest: { screen: PlainScreen, ...noGesture, ...request },
  FoodDeliverDetail: { screen: PlainScreen, ...noGesture },
  FoodOrderDetail: { screen: PlainScreen, ...noGesture },
}
