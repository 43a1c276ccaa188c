import { NO_DATA_FOUND, RIDE_ALREADY_CANCELED, STATUS_IN_PROGRESS } from '#/config/codes/Constants'
import { PAYMENT_CASH } from '#/config/codes/paymentCodes'
import type { Service } from '#/config/codes/services'
import type { DeliveryRecord } from '#/core/records/delivery'
import { roomAroundRoad } from '#/jobs/OnTrip/createWay'
import type { JobService } from '#/jobs/OnTrip/JobService'
import { statusIn } from '#/live/inHand/standing'
import { Strings } from '#/strings/Strings'

// A delivery takes a load from a sender to a recipient: a parcel, or cargo.

/** The codes with which the server refuses the end of a job that was not found, or was cancelled. */
export const ENDED_ELSEWHERE = [NO_DATA_FOUND, RIDE_ALREADY_CANCELED]

export function placesOf({ location_info: places = {} }: DeliveryRecord) {
  return {
    pickup: {
      latitude: places.pickup_location_latitude,
      longitude: places.pickup_location_longitude,
      address: places.pickup_location_name ?? '',
    },
    dropoff: {
      latitude: places.dropoff_location_latitude,
      longitude: places.dropoff_location_longitude,
      address: places.dropoff_location_name ?? '',
    },
  }
}

/**
 * The place and the person to which the driver is going. In progress that is the recipient. In any other status it is
 * the sender, also when the driver takes the load back to him.
 */
export function headingOf(job: DeliveryRecord, status: number) {
  const { pickup, dropoff } = placesOf(job)
  return status === STATUS_IN_PROGRESS
    ? { title: Strings.DropoffTitle, place: dropoff, role: Strings.recipient, party: job.recipient_info }
    : { title: Strings.pickupTitle, place: pickup, role: Strings.sender, party: job.sender_info }
}

export const isPaidInCash = ({ payment_mode }: Pick<DeliveryRecord, 'payment_mode'>): boolean =>
  Number(payment_mode) === PAYMENT_CASH

type Own = { type: Service; showOtherReason: boolean }

/** The part of a service that all deliveries have in common. */
export const deliveryService = ({ type, showOtherReason }: Own) =>
  ({
    type,
    endsWherePressed: true,

    nextStop: job => headingOf(job, statusIn({ type }, job)).place,

    mapPadding: roomAroundRoad,

    cancelQuestion: ({ sender_info }) => ({
      title: Strings.canceldeliverybtntitle,
      message: Strings.formatString(Strings.Areyoucanceldelivery, sender_info?.full_name ?? ''),
      showOtherReason,
    }),
  }) satisfies Partial<JobService<DeliveryRecord>>
