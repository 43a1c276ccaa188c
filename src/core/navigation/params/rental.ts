import type { Id } from '#/base/ids'
import type { RentalRecord } from '#/core/records/rental'
import type { TaxiRequest } from '#/core/records/taxi'

export type RentalParams = {
  /** The panel of the online home by itself, without today's figures. */
  RentalHomeUI: undefined
  /** A past rental with its receipt. */
  RentalTripDetail: { model: { tripHistoryModel: { id: Id } } }
  /** A rental that waits for the driver's answer. */
  RentalNewRequest: { body: TaxiRequest }
  /** A rental until its end; without params the one that the phone keeps. */
  RentalOnTrip: { trip: RentalRecord & { id: Id } } | undefined
  /** A finished rental. */
  RentalRatings: { trip: RentalRecord }
  /** A scheduled rental before its start. */
  UpcomingRentalOnTrip: { trip: { id: Id } } | undefined
}
