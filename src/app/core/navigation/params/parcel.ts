/*
 * Types the parcel routes loosely: an object of whatever shape, or no params.
 */
import type { Coming } from './Coming'

export type ParcelParams = Coming<
  | 'ParcelHomeUI'
  | 'ParcelDetail'
  | 'ParcelNewRequest'
  | 'ParcelOnTrip'
  | 'ParcelRatings'
  | 'UpcomingParcelOnTrip'
  | 'ParcelScheduleReminder'
>
