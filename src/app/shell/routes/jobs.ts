/*
 * Supplies the rows for screens that go with a running job, such as chat, cancelling, tolls and
 * proof of delivery, each loaded through `onDemand`.
 */
import type { JobsParams } from '#/app/core/navigation/params/jobs'
import { onDemand } from '#/app/shell/onDemand'
import { TRIP_TYPE_CARGO, TRIP_TYPE_PARCEL_DELIVERY } from '#/config/codes/Constants'
import { noGesture, type Routes } from './Route'

/**
 * One object serves both ESignature and ParcelSelectImage, so a change here affects the two alike.
 */
const urgent = { urgentFor: [TRIP_TYPE_CARGO, TRIP_TYPE_PARCEL_DELIVERY] }

/**
 * The proof screens and the fare breakdown turn off the swipe; CancelTrip, Chat and ViewTolls
 * leave that option unset.
 */
export const jobsRoutes: Routes<JobsParams> = {
  CancelTrip: {
    screen: onDemand(async () => (await import('#/features/jobs/CancelTrip/CancelTrip')).CancelTrip),
  },
  Chat: {
    screen: onDemand(async () => (await import('#/features/jobs/Chat/Chat')).Chat),
  },
  ViewTolls: {
    screen: onDemand(async () => (await import('#/features/jobs/ViewTolls/ViewTolls')).ViewTolls),
  },
  ESignature: {
    screen: onDemand(async () => (await import('#/features/jobs/Proof/ESignature')).ESignature, urgent),
    ...noGesture,
  },
  ParcelSelectImage: {
    screen: onDemand(
      async () => (await import('#/features/jobs/Proof/ParcelSelectImage')).ParcelSelectImage,
      urgent,
    ),
    ...noGesture,
  },
  FareBreakdownView: {
    screen: onDemand(
      async () =>
        (await import('#/features/taxi-records/FareBreakdownView/FareBreakdownView')).FareBreakdownView,
    ),
    ...noGesture,
  },
}
