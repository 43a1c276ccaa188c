/*
 * Types the cargo routes, whose params may be an object or absent.
 */
import type { Coming } from './Coming'

export type CargoParams = Coming<
  'CargoHomeUI' | 'CargoDetail' | 'CargoNewRequest' | 'CargoOnTrip' | 'CargoRatings'
>
