/*
 * Supplies the parcel delivery rows, each loaded through `onDemand`. The new request, reminder,
 * running trip and ratings are urgent: their loaders are registered as this module is evaluated
 * and run when `loadUrgentScreens` is called, or at once if it already was.
 */
import type { ParcelParams } from '#/app/core/navigation/params/parcel'
import { onDemand } from '#/app/shell/onDemand'
import { noGesture, type Routes, request } from './Route'

/**
 * ParcelHomeUI and ParcelDetail leave the swipe unset; the others turn it off. The two rows with
 * `request` start with the pending request's params and open without animation.
 */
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
      { isUrgent: true },
    ),
    animation: 'none',
    ...noGesture,
    ...request,
  },
  ParcelOnTrip: {
    screen: onDemand(async () => (await import('#/features/parcel/ParcelOnTrip/ParcelOnTrip')).ParcelOnTrip, {
      isUrgent: true,
    }),
    ...noGesture,
  },
  ParcelRatings: {
    screen: onDemand(async () => (await import('#/features/parcel/ParcelRatings')).ParcelRatings, {
      isUrgent: true,
    }),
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
      { isUrgent: true },
    ),
    animation: 'none',
    ...noGesture,
    ...request,
  },
}
