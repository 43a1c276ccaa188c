import type { ParcelParams } from '#/app/core/navigation/params/parcel'
import { PlainScreen } from '#/app/shell/PlainScreen'
import { noGesture, type Routes, request } from './Route'

export const parcelRoutes: Routes<ParcelParams> = {
  ParcelHomeUI: { screen: PlainScreen },
  ParcelDetail: { screen: PlainScreen },
  ParcelNewRequest: { screen: PlainScreen, ...noGesture, ...request },
  ParcelOnTrip: { screen: PlainScreen, ...noGesture },
  ParcelRatings: { screen: PlainScreen, ...noGesture },
  UpcomingParcelOnTrip: { screen: PlainScreen, ...noGesture },
  ParcelScheduleReminder: { screen: PlainScreen, ...noGesture, ...request },
}
