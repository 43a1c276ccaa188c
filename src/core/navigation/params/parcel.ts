import type {
  ParcelHistoryRecord,
  ParcelRecord,
  ParcelReminderBody,
  ParcelRequestBody,
} from '#/core/records/parcel'

export type ParcelParams = {
  ParcelHomeUI: undefined
  ParcelNewRequest: { body: ParcelRequestBody }
  ParcelScheduleReminder: { body: ParcelReminderBody }
  /** A scheduled job before its start. */
  UpcomingParcelOnTrip: { trip: ParcelRecord } | undefined
  /** Without params the job that the phone keeps. */
  ParcelOnTrip: { trip: ParcelRecord } | undefined
  ParcelRatings: { trip: ParcelRecord }
  ParcelDetail: { model: { tripHistoryModel: ParcelHistoryRecord } }
}
