import { setTripField, store } from '#/app/core/store/store'
import type { TripPathRecord, TripSlice } from '#/app/core/store/TripSlice'
import { type LocationFix, metresBetween } from '#/base/geo'
import { isSameId } from '#/base/ids'
import { companyUnit } from '#/config/utils/distances'
import { RemoteLogger } from '#/net/reports/RemoteLogger'

/** Metres a second. Nobody drives faster: the position jumped. */
const FASTEST = 40

function lengthen(record: TripPathRecord, fix: LocationFix, isPickupLeg: boolean): TripPathRecord {
  const { latitude, longitude, accuracy } = fix
  const last = record.path.at(-1)
  if (!last) return record
  const time = Date.now()
  const metres = metresBetween(last, fix)
  const elapsed = time - last.time
  if (elapsed <= 0 || metres / (elapsed / 1000) > FASTEST) return record

  const step = metres / companyUnit().metres
  const point = { latitude, longitude, distanceFromLastLocation: step, time, accuracy }
  RemoteLogger.i('TRIP_PATH', point)
  const leg = isPickupLeg ? 'pickUpDistance' : 'distance'
  return {
    ...record,
    path: [...record.path, point],
    duration: record.duration + elapsed,
    [leg]: record[leg] + step,
  }
}

function begin(trip_id: TripPathRecord['trip_id'], fix: LocationFix): TripPathRecord {
  const { latitude, longitude, accuracy } = fix
  const start = { latitude, longitude, time: Date.now(), accuracy }
  return { trip_id, path: [start], distance: 0, pickUpDistance: 0, duration: 0 }
}

/** Adds a position to the road driven for the job in hand. */
export function recordTripPath(
  paths: readonly TripPathRecord[],
  { trip }: TripSlice,
  fix: LocationFix,
  isPickupLeg: boolean,
): void {
  const id = trip?.id
  if (id === undefined) return
  const isOfJob = ({ trip_id }: TripPathRecord) => isSameId(trip_id, id)
  const next = paths.some(isOfJob)
    ? paths.map(record => (isOfJob(record) ? lengthen(record, fix, isPickupLeg) : record))
    : [...paths, begin(id, fix)]
  store.dispatch(setTripField('tripPath', next))
}
