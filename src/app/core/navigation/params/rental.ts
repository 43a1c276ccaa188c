/*
 * Types the rental routes, whose params are optional and unchecked by field.
 */
import type { Coming } from './Coming'

export type RentalParams = Coming<
  | 'RentalHomeUI'
  | 'RentalTripDetail'
  | 'RentalNewRequest'
  | 'RentalOnTrip'
  | 'RentalRatings'
  | 'UpcomingRentalOnTrip'
>
