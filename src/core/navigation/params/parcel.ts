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
  /** A scheduled job that has not started yet. */
  UpcomingParcelOnTrip: { trip: ParcelRecord } | undefined
  /** Without params it shows the job that the driver is working on. */
  ParcelOnTrip: { trip: ParcelRecord } | undefined
  ParcelRatings: { trip: ParcelRecord }
  ParcelDetail: { model: { tripHistoryModel: ParcelHistoryRecord } }
}
