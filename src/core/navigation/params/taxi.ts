import type { Coordinates } from '#/base/geo'
import type { Id } from '#/base/ids'
import type { TaxiRequest, TripRecord } from '#/core/records/taxi'

export type TaxiParams = {
  /** A taxi trip until its end; without params the one that the phone keeps. */
  OnTrip:
    | {
        trip: TripRecord & { id: Id }
        /** Chosen by the driver at a street pickup. */
        destination?: { address: string; region: Coordinates }
      }
    | undefined
  /** A taxi trip that waits for the driver's answer. */
  NewRequestScreen: { body: TaxiRequest }
  /** A scheduled trip whose time has come. */
  ScheduleReminder: { body: TaxiRequest }
}
