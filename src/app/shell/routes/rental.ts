/*
 * Supplies the rental rows, all with `PlainScreen`.
 */
import type { RentalParams } from '#/app/core/navigation/params/rental'
import { PlainScreen } from '#/app/shell/PlainScreen'
import { noGesture, type Routes, request } from './Route'

/**
 * The home and detail rows leave the swipe unset; the request and trip rows turn it off.
 */
export const rentalRoutes: Routes<RentalParams> = {
  RentalHomeUI: { screen: PlainScreen },
  RentalTripDetail: { screen: PlainScreen },
  RentalNewRequest: { screen: PlainScreen, ...noGesture, ...request },
  RentalOnTrip: { screen: PlainScreen, ...noGesture },
  RentalRatings: { screen: PlainScreen, ...noGesture },
  UpcomingRentalOnTrip: { screen: PlainScreen, ...noGesture },
}
