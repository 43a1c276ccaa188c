import { isSameJob, type JobName } from '#/core/store/jobNames'
import { notesOf } from '#/core/store/jobNotes'
import { setTripField, store } from '#/core/store/store'
import type { TripPathRecord } from '#/core/store/TripSlice'
import { phoneTime } from '#/platform/phoneClock'
import { companyUnit } from '#/rules/distances'

/** A road that does not tell its job's type may belong to any with that id. */
const isRoadOf = ({ type, id }: JobName, road: TripPathRecord): boolean =>
  isSameJob({ type: road.type ?? type, id: road.trip_id }, { type, id })

/** The road that the phone has recorded for a job. */
export const pathOf = (job: JobName) => store.getState().trip.tripPath.find(road => isRoadOf(job, road))

export const keepPaths = (paths: TripPathRecord[]) => store.dispatch(setTripField('tripPath', paths))

/** Forgets the road that was driven for one job. */
export function dropPath(job: JobName): void {
  if (pathOf(job)) keepPaths(store.getState().trip.tripPath.filter(road => !isRoadOf(job, road)))
}

/** The roads of delivered orders that the server has not taken yet. */
export const unsentRoads = () => store.getState().trip.unsentRoads ?? []

export const keepUnsentRoads = (roads: TripPathRecord[]) => store.dispatch(setTripField('unsentRoads', roads))

/** The metres and the whole minutes that the phone has measured of a job. */
export function meterOf(job: JobName): { distance: number; time: number } {
  const now = phoneTime()
  const { startTimeStamp } = notesOf(job)
  return {
    distance: (pathOf(job)?.distance ?? 0) * companyUnit().metres,
    time: startTimeStamp ? Math.trunc((now - startTimeStamp) / 60_000) : 0,
  }
}
