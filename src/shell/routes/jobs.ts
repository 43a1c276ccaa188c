/*
 * Maps the routes that several kinds of job share, such as chat, tolls and proof of delivery, to
 * screens that load on demand.
 */
import { TRIP_TYPE_CARGO, TRIP_TYPE_PARCEL_DELIVERY } from '#/config/codes/Constants'
import type { JobsParams } from '#/core/navigation/params/jobs'
import { jobOfChat } from '#/live/events/jobOfChat'
import { onDemand } from '#/shell/onDemand'
import { noGesture, type Routes } from './Route'

/**
 * One match is enough: a driver with only parcels gets both proof screens ahead, and one with only
 * taxi rides gets neither.
 */
const urgent = { urgentFor: [TRIP_TYPE_CARGO, TRIP_TYPE_PARCEL_DELIVERY] }

export const jobsRoutes: Routes<JobsParams> = {
  CancelTrip: {
    screen: onDemand(async () => (await import('#/jobs/CancelTrip/CancelTrip')).CancelTrip),
  },
  Chat: {
    screen: onDemand(async () => (await import('#/jobs/Chat/Chat')).Chat),
    // The navigator needs a string as id. Opening the chat of one job twice gives equal ids, so
    // they do not count as two chats.
    getId: ({ params }) => String(jobOfChat(params)),
  },
  ViewTolls: {
    screen: onDemand(async () => (await import('#/jobs/ViewTolls/ViewTolls')).ViewTolls),
  },
  ESignature: {
    screen: onDemand(async () => (await import('#/jobs/Proof/ESignature')).ESignature, urgent),
    ...noGesture,
  },
  ParcelSelectImage: {
    screen: onDemand(async () => (await import('#/jobs/Proof/ParcelSelectImage')).ParcelSelectImage, urgent),
    ...noGesture,
  },
  FareBreakdownView: {
    screen: onDemand(async () => (await import('#/jobs/Fare/FareBreakdownView')).FareBreakdownView),
    ...noGesture,
  },
}
