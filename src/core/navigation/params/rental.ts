import type { Id } from '#/base/ids'
import type { RentalRecord } from '#/core/records/rental'
import type { TaxiRequest } from '#/core/records/taxi'

export type RentalParams = {
  /** The rental panel of the online home as a screen of its own, without today's figures. */
  RentalHomeUI: undefined
  /** A past rental with its receipt. */
  RentalTripDetail: { model: { tripHistoryModel: { id: Id } } }
  /** A request for a rental, which the driver can accept or reject. */
  RentalNewRequest: { body: TaxiRequest }
  /** A running rental. Without params it shows the one that the driver is working on. */
  RentalOnTrip: { trip: RentalRecord & { id: Id } } | undefined
  /** A finished rental. */
  RentalRatings: { trip: RentalRecord }
  /** A scheduled rental that has not started yet. */
  UpcomingRentalOnTrip: { trip: { id: Id } } | undefined
}
