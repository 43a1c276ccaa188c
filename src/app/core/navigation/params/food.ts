/*
 * Turns these names into route keys; a screen may be opened with or without params.
 */
import type { Coming } from './Coming'

export type FoodParams = Coming<
  | 'NewFoodOrder'
  | 'FoodCurrentOrder'
  | 'FoodHome'
  | 'FoodOrderTabs'
  | 'FoodLiveTask'
  | 'FoodPickupDetail'
  | 'FoodNewRequest'
  | 'FoodDeliverDetail'
  | 'FoodOrderDetail'
>
