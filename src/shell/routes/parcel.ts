/*
 * Maps the parcel routes to screens that load on demand. A request and a schedule reminder share
 * the look of `request`: they appear without animation, start with the params of the waiting
 * request and cannot be swiped away.
 */
import { TRIP_TYPE_PARCEL_DELIVERY } from '#/config/codes/Constants'
import type { ParcelParams } from '#/core/navigation/params/parcel'
import { onDemand } from '#/shell/onDemand'
import { noGesture, type Routes, request } from './Route'

/**
 * For a driver with this service the request, the reminder, the trip and the rating load ahead.
 * `UpcomingParcelOnTrip` is left out, so its script is fetched only when that screen first opens.
 */
const urgent = { urgentFor: [TRIP_TYPE_PARCEL_DELIVERY] }

export const parcelRoutes: Routes<ParcelParams> = {
  ParcelHomeUI: {
    screen: onDemand(async () => (await import('#/features/parcel/ParcelHome/ParcelHomeUI')).ParcelHomeUI),
  },
  ParcelDetail: {
    screen: onDemand(async () => (await import('#/features/parcel/ParcelDetail')).ParcelDetail),
  },
  ParcelNewRequest: {
    screen: onDemand(
      async () => (await import('#/features/parcel/ParcelNewRequest/ParcelNewRequest')).ParcelNewRequest,
      urgent,
    ),
    ...request,
  },
  ParcelOnTrip: {
    screen: onDemand(
      async () => (await import('#/features/parcel/ParcelOnTrip/ParcelOnTrip')).ParcelOnTrip,
      urgent,
    ),
    ...noGesture,
  },
  ParcelRatings: {
    screen: onDemand(async () => (await import('#/features/parcel/ParcelRatings')).ParcelRatings, urgent),
    ...noGesture,
  },
  UpcomingParcelOnTrip: {
    screen: onDemand(
      async () => (await import('#/features/parcel/UpcomingParcelOnTrip')).UpcomingParcelOnTrip,
    ),
    ...noGesture,
  },
  ParcelScheduleReminder: {
    screen: onDemand(
      async () => (await import('#/features/parcel/ParcelScheduleReminder')).ParcelScheduleReminder,
      urgent,
    ),
    ...request,
  },
}
