import { useEffect, useState } from 'react'
import type { RouteParams } from '#/app/core/navigation/RouteParams'
import type { Id } from '#/base/ids'
import { TRIP_TYPE_CARGO, TRIP_TYPE_PARCEL_DELIVERY, TRIP_TYPE_RENTAL } from '#/config/codes/Constants'
import type { Numeric } from '#/config/codes/TripPricing'
import { CargoTripApi } from '#/net/clients/CargoTripApi'
import { ParcelTripApi } from '#/net/clients/ParcelTripApi'
import { rentalTripApi } from '#/net/clients/rentalTripApi'
import { tripApi } from '#/net/clients/tripApi'

export type TollRow = {
  /** Unix time. */
  created_date?: number | string
  trip_tolls_amount?: Numeric
  tolls_amount?: Numeric
}

type Keep = (tolls: TollRow[] | undefined) => void

const keepTolls = (keep: Keep) => (reply: { tolls?: unknown[] } | undefined) =>
  keep(reply?.tolls as TollRow[] | undefined)

function askTolls(tripId: Id, tripType: number | undefined, keep: Keep): void {
  switch (tripType) {
    case TRIP_TYPE_RENTAL:
      rentalTripApi.getTolls({ trip_id: tripId }, reply =>
        keep(
          reply?.added_tolls?.map(({ date_time, amount }) => ({
            created_date: date_time,
            tolls_amount: amount,
          })),
        ),
      )
      return
    case TRIP_TYPE_PARCEL_DELIVERY:
      ParcelTripApi.getTolls({ parcel_id: tripId }, keepTolls(keep))
      return
    case TRIP_TYPE_CARGO:
      CargoTripApi.getTolls({ cargo_id: tripId }, keepTolls(keep))
      return
    default:
      tripApi.getTolls({ trip_request_id: tripId }, keepTolls(keep))
  }
}

/** What the driver has paid on the roads of a job, as far as he has entered it. */
export function useTolls({ tripId, tripType }: RouteParams['ViewTolls']): readonly TollRow[] {
  const [tolls, setTolls] = useState<readonly TollRow[]>([])
  useEffect(() => askTolls(tripId, tripType, (rows = []) => setTolls(rows)), [tripId, tripType])
  return tolls
}
